import { button, me } from '../support/steps'
import { Refusal } from './refusal'
import { expect, test } from './test'

test('an Android phone without Google’s services finds the places around it', async ({ startPhone }) => {
  const answers = {
    'Geolocation.getCurrentPosition'() {
      throw new Refusal('Google Play Services error user resolvable.', 'OS-PLUG-GLOC-0014')
    },
  }
  const { page, context, open } = await startPhone({ as: me, answers })
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ longitude: 121.3027, latitude: 31.1909 })
  await open('/pages/release/release?type=text&Entrance=RE_MEN')
  await button(page, '标记地点').click()
  await expect(page.getByRole('listitem').filter({ hasText: /\d米 / }).first()).toBeVisible()
})
