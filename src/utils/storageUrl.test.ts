import { expect, test } from 'vitest'
import { copyWatermark, watermarkImageUrl } from './storageUrl'

function textOf(address: string) {
  const letters = /text_([^,]*)/.exec(address)![1]!.replace(/-/g, '+').replace(/_/g, '/')
  return new TextDecoder().decode(Uint8Array.from(atob(letters), (letter) => letter.charCodeAt(0)))
}

test('a watermark names the author in letters that an address can carry', () => {
  const address = watermarkImageUrl('https://files.example/a.webp?w=720&h=960', '李/四+')
  expect(address).toMatch(/^https:\/\/files\.example\/a\.webp\?w=720&h=960&x-oss-process=image\/watermark,text_[\w-]+,/)
  expect(textOf(address)).toBe('Pellu@李/四+')
  expect(watermarkImageUrl('https://files.example/a.webp', undefined)).toContain('a.webp?x-oss-process')
  expect(watermarkImageUrl('', '李四')).toBe('')
})

test('the full-size picture carries the same watermark as the small one', () => {
  const small = watermarkImageUrl('https://files.example/small.webp?w=720', '李四')
  const watermark = small.slice(small.indexOf('x-oss-process'))
  expect(copyWatermark(small, 'https://files.example/full.png')).toBe(`https://files.example/full.png?${watermark}`)
  expect(copyWatermark(small, 'https://files.example/full.png?v=2')).toBe(
    `https://files.example/full.png?v=2&${watermark}`,
  )
  expect(copyWatermark('https://files.example/small.webp', 'https://files.example/full.png')).toBe(
    'https://files.example/full.png',
  )
})
