import { onScopeDispose, ref, shallowRef } from 'vue'
import { findCity, spotsAround, spotsByKeyword, type Spot } from '@/api/map'
import { wholeCountry, type City } from '@/components/CitySelect/cities'
import { getLocation, type Position } from '@/platform/location'

const typingPause = 500

type ChosenCity = Pick<City, 'name' | 'code'>

/** The spots to choose from: around the phone, or by keyword in a city. */
export function useSpots(located: (region: ChosenCity) => void) {
  const spots = shallowRef<Spot[]>([])
  const position = shallowRef<Position>()
  const city = shallowRef<ChosenCity>({ name: '', code: '' })
  const keyword = ref('')
  const searching = ref(false)
  let locatedCity = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  let requestId = 0

  async function locate() {
    searching.value = true
    try {
      position.value = await getLocation()
    } catch (error) {
      console.log('获取位置失败', error)
      searching.value = false
      return
    }
    search()
    try {
      const found = await findCity(position.value)
      // Whoever has picked a city meanwhile keeps it.
      if (!city.value.name) city.value = found
      locatedCity = found.name
      located(found)
    } catch (error) {
      console.log('逆地理编码失败', error)
    }
  }

  const isHere = () => city.value.name === locatedCity

  /** Asks again for what is typed and chosen now; an answer to anything older is dropped. */
  function search(nearby = isHere() && !keyword.value.trim()) {
    clearTimeout(timer)
    requestId++
    const { name } = city.value
    const words = keyword.value.trim()
    searching.value = !nearby
    if (!nearby) {
      const inCity = name === wholeCountry.name ? undefined : name || undefined
      timer = setTimeout(() => {
        void show('关键字查询失败', spotsByKeyword(words || `${inCity ?? ''}政府`, inCity))
      }, typingPause)
    } else if (position.value) void show('附近位置查询失败', spotsAround(position.value, words))
    else spots.value = []
  }

  async function show(failure: string, answer: Promise<Spot[]>) {
    const asked = requestId
    searching.value = true
    try {
      const found = await answer
      if (asked === requestId) spots.value = found
    } catch (error) {
      console.log(failure, error)
    } finally {
      if (asked === requestId) searching.value = false
    }
  }

  /** The whole country is no region: the one that the phone was found in stays. */
  function chooseCity({ name, code }: ChosenCity) {
    city.value = { name, code: code || city.value.code }
    search(isHere())
  }

  function type(text: string) {
    keyword.value = text
    search()
  }

  void locate()
  onScopeDispose(() => {
    clearTimeout(timer)
    requestId++
  })

  return { spots, position, city, keyword, searching, chooseCity, type }
}
