/*
 * Rewrites an iOS project in place with the oldest system it supports, the app's version, the
 * texts for permission questions and a privacy manifest. Plain objects become property list XML
 * through `written` and `entries`, which call each other down to the innermost values.
 * `declareOnIos` edits the Podfile, the Xcode project and Info.plist and writes the privacy file
 * whole; what it inserts is first removed or looked for, so a second run adds nothing twice.
 */
import { writeFileSync } from 'node:fs'
import { version, versionCode } from '../../package.json'
import { addAfter, edit, replace } from './edit.ts'

/** The build's target in vite.config.ts says why. */
const oldestIos = '15.5'

const whereabouts = '用于查看同城内容和附近的地点'

const settings = {
  NSCameraUsageDescription: '用于扫码、拍摄照片和视频',
  NSMicrophoneUsageDescription: '用于拍摄视频时录制声音',
  NSLocationWhenInUseUsageDescription: whereabouts,
  // Never shown, but the shop refuses an app that could ask and doesn't say why.
  NSLocationAlwaysAndWhenInUseUsageDescription: whereabouts,
  NSPhotoLibraryAddUsageDescription: '用于把图片和视频保存到相册',
  // The menus that the system shows inside the app speak its language.
  CFBundleDevelopmentRegion: 'zh_CN',
  UIUserInterfaceStyle: 'Light',
  UISupportedInterfaceOrientations: ['UIInterfaceOrientationPortrait'],
}

/**
 * Numbers are left out on purpose of the type: `written` would fall through to its last line and
 * make an empty dictionary of one.
 */
type Value = string | boolean | Value[] | { [key: string]: Value }

/**
 * Arrays are told apart before the last line, which would otherwise write them as dictionaries
 * keyed by index.
 */
function written(value: Value): string {
  if (typeof value === 'boolean') return `<${value}/>`
  if (typeof value === 'string') return `<string>${value}</string>`
  if (Array.isArray(value)) return `<array>${value.map(written).join('')}</array>`
  return `<dict>${entries(value)}</dict>`
}

const entries = (settings: Record<string, Value>) =>
  Object.entries(settings)
    .map(([key, value]) => `\n\t<key>${key}</key>\n\t${written(value)}`)
    .join('')

/**
 * Removes a key together with its value, and changes nothing where the key is absent. The value
 * ends at the first closing tag of its own kind, which suits the values written here, as none
 * holds another of the same kind.
 */
const without = (key: string) => (content: string) =>
  content.replace(new RegExp(`\\s*<key>${key}</key>\\s*(<(array|dict|string)>[^]*?</\\2>|<(true|false)/>)`), '')

/** The shop refuses an app that doesn't say why it reads the dates of its own files. */
const privacy = {
  NSPrivacyTracking: false,
  NSPrivacyAccessedAPITypes: [
    {
      NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryFileTimestamp',
      NSPrivacyAccessedAPITypeReasons: ['C617.1'],
    },
  ],
}

const privacyFile = 'PrivacyInfo.xcprivacy'
/**
 * Xcode names its objects by 24 hexadecimal digits. Both ids are fixed, because `addAfter` knows
 * an earlier insertion by its exact text; fresh ids would add the file again at each run.
 */
const privacyId = '7A1E5C0D2F4B4E6C9D3A8B10'
const privacyInBuildId = '7A1E5C0D2F4B4E6C9D3A8B11'

/**
 * The build entry points to the file reference; the group then lists the reference and the
 * resources phase lists the build entry.
 */
const withPrivacyFile = [
  addAfter(
    '/\\* Begin PBXBuildFile section \\*/',
    `\n\t\t${privacyInBuildId} = {isa = PBXBuildFile; fileRef = ${privacyId}; };`,
  ),
  addAfter(
    '/\\* Begin PBXFileReference section \\*/',
    `\n\t\t${privacyId} = {isa = PBXFileReference; lastKnownFileType = text.xml; path = ${privacyFile}; sourceTree = "<group>"; };`,
  ),
  // Beside the app's other settings, and copied into the app with its pictures.
  addAfter('children = \\((?=[^)]*/\\* Info.plist \\*/)', `\n\t\t\t\t${privacyId},`),
  addAfter('isa = PBXResourcesBuildPhase;[^(]*files = \\(', `\n\t\t\t\t${privacyInBuildId},`),
]

export function declareOnIos(folder: string, isTrial: boolean) {
  const app = `${folder}/App`
  edit(`${app}/Podfile`, replace(/platform :ios, .*/, `platform :ios, '${oldestIos}'`))
  // The project repeats these settings for each build configuration, so the patterns are global.
  // Only the text between the equals sign and the semicolon is exchanged.
  edit(
    `${app}/App.xcodeproj/project.pbxproj`,
    replace(/(?<=IPHONEOS_DEPLOYMENT_TARGET = ).*(?=;)/g, oldestIos),
    replace(/(?<=MARKETING_VERSION = ).*(?=;)/g, version),
    replace(/(?<=CURRENT_PROJECT_VERSION = ).*(?=;)/g, String(versionCode)),
    ...withPrivacyFile,
  )
  writeFileSync(
    `${app}/App/${privacyFile}`,
    `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>${entries(privacy)}
</dict>
</plist>
`,
  )
  const networking = 'NSAppTransportSecurity'
  // The networking key is removed even when this is no trial, so the exception of an earlier trial
  // doesn't stay in a later build. The settings then go in once, before the end of the outermost
  // dictionary.
  edit(
    `${app}/App/Info.plist`,
    ...[...Object.keys(settings), networking].map(without),
    replace(
      /(?=\s*<\/dict>\s*<\/plist>)/,
      entries({ ...settings, ...(isTrial && { [networking]: { NSAllowsLocalNetworking: true } }) }),
    ),
  )
}
