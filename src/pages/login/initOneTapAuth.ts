import { config } from '@/config'
import { platformName } from '@/platform/device'
import { hasOneTap, setAuthSDKInfo, type OneTapAnswer } from '@/platform/oneTap'

const iosPatience = 1500
const succeeded: OneTapAnswer = { resultCode: '600000' }

let initialisation: Promise<OneTapAnswer> | undefined

/** Hands the key to the carrier service, once a run; after a failure the next attempt starts again. */
export function initOneTapAuth() {
  initialisation ??= handOverKey().catch((error) => {
    initialisation = undefined
    throw error
  })
  return initialisation
}

async function handOverKey() {
  if (!hasOneTap()) throw new Error('AliCloud-NirvanaPns unavailable')
  const isIos = platformName() === 'ios'
  const key = (isIos ? config.aliAuth.iosSecret : config.aliAuth.androidSecret).trim()
  if (!key) throw { resultCode: '600017', msg: '未配置号码认证密钥' }
  if (!isIos) {
    await setAuthSDKInfo(key)
    return succeeded
  }
  // On iOS the service takes the key but doesn't always say so, and may fail only in saying so.
  const silence = new Promise<OneTapAnswer>((resolve) => setTimeout(resolve, iosPatience, succeeded))
  const retried = () => setAuthSDKInfo(key).then(() => succeeded)
  const answer = await Promise.race([setAuthSDKInfo(key).catch(retried), silence])
  if (answer?.resultCode === '600000') return answer
  throw answer ?? { resultCode: '600017', msg: 'setAuthSDKInfo failed' }
}
