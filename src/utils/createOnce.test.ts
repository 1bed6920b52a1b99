/*
 * Plays through refused and unanswered sendings against a small list that stands for the server,
 * to see which entries `earlier` takes for the result of a lost try.
 */
import { expect, test } from 'vitest'
import { TransportError, transportCodes } from '@/platform/http'
import { createOnce } from './createOnce'

const lost = new TransportError(transportCodes.interrupted, 'no answer')

test('only what an unanswered try may have made counts as made, and nothing older', async () => {
  const there = [{ id: 1, name: '夜跑' }]
  const once = createOnce('chatGroup', async ({ sent }: { sent: { name: string } }) =>
    there.filter(({ name }) => name === sent.name),
  )
  const group = { name: '夜跑' }
  const sendAnd = (end: () => unknown) => once.send(group, async () => end()).catch((reason: unknown) => reason)
  const breakOff = () => {
    throw lost
  }

  // What was refused isn't there, whatever else reads like it.
  await sendAnd(() => {
    throw '稍后再试'
  })
  expect(await once.earlier(group)).toBeUndefined()

  // Has to run while no try is open, or the ids it reads wouldn't be noted as older.
  await once.knowOlder(async () => there)
  await sendAnd(breakOff)
  expect(await once.earlier(group)).toBeUndefined()

  // The push succeeds before the answer breaks off. Id 1 is known, so only id 2 can be the lost
  // one.
  await sendAnd(() => there.push({ id: 2, name: '夜跑' }) && breakOff())
  expect(await once.earlier({ name: '晨跑' })).toEqual({ made: there[1], isChanged: true })
})
