import { anyone, ok, refuse, route } from '../core'
import { documents } from '../world/documents'

route('systemContentConfig/getOne/:type', anyone, ({ params }) => {
  const document = documents[Number(params.type) - 1]
  return document ? ok<{ content?: string }>({ content: document }) : refuse('内容不存在')
})
