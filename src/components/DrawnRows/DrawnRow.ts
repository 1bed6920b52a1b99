import { defineComponent, type PropType, type VNodeChild } from 'vue'

/** A row that draws itself: one that comes or changes among hundreds leaves the others as they are. */
export default defineComponent({
  props: {
    row: { type: Object, required: true },
    index: { type: Number, default: undefined },
    draw: { type: Function as PropType<(card: { row: any; index: any }) => VNodeChild>, required: true },
  },
  setup: (props) => () => props.draw({ row: props.row, index: props.index }),
})
