/**
 * Declares in the phone projects what the app is and what it uses of the phone.
 * Runs by itself before each `npx cap sync`, the one of `npx cap add` included, and may run as often as one likes.
 */
import { existsSync } from 'node:fs'
import { declareOnAndroid } from './phone/android.ts'
import { declareOnIos } from './phone/ios.ts'
import { isTrial } from './phone/trial.ts'

if (existsSync('android')) declareOnAndroid('android')
if (existsSync('ios')) declareOnIos('ios', isTrial)
