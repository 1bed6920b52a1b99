import type { LogisticsCompany } from '../../src/api/logisticsCompany'
import { carriers } from '../commerce/carriers'
import { ok, page, route, signedIn, text } from '../core'

route('logisticsCompany/select', signedIn, ({ body }) => {
  const wanted = text(body.companyName, { name: '快递公司', least: 0 })
  return ok<LogisticsCompany[]>(
    page(
      carriers.filter(({ companyName }) => companyName.includes(wanted)),
      body,
    ),
  )
})
