/** A certificate by which a person can be known. */
interface CertificateType {
  label: string
  /** Stands in the empty field, and is said when it stays empty. */
  demand: string
  /** Whom no face check knows: people look at photos of both sides. */
  byPhotos?: boolean
  mistakeIn: (number: string) => string
}

/** In the order of their codes, `certifyType`. */
export const certificateTypes: readonly CertificateType[] = [
  {
    label: '二代居民身份证',
    demand: '请输入身份证号码',
    mistakeIn(number) {
      if (!/^(\d{15}|\d{17}[\dX])$/.test(number)) return '请输入正确的身份证号码'
      return number.length === 15 || hasRightEnd(number) ? '' : '身份证号码校验失败，请检查'
    },
  },
  {
    label: '港澳居民居住证',
    demand: '请输入港澳居民居住证号码',
    mistakeIn(number) {
      if (!/^8[12]0000\d{11}[\dX]$/.test(number)) return '请输入正确的港澳居民居住证号码'
      return hasRightEnd(number) ? '' : '港澳居民居住证号码校验失败，请检查'
    },
  },
  {
    label: '港澳居民身份证',
    demand: '请输入香港 HKID 或澳门 BIR 号码',
    byPhotos: true,
    mistakeIn(number) {
      if (/^[A-Z]/.test(number)) return isHongKong(number) ? '' : '请输入正确的香港居民身份证 HKID 号码'
      if (/^\d/.test(number)) return /^[157]\d{7}$/.test(number) ? '' : '请输入正确的澳门居民身份证 BIR 号码'
      return '请输入正确的香港 HKID 或澳门 BIR 号码'
    },
  },
  {
    label: '港澳居民来往内地通行证',
    demand: '请输入港澳居民来往内地通行证号码',
    byPhotos: true,
    mistakeIn: (number) => (/^[HM]\d{8}$/.test(number) ? '' : '请输入正确的通行证号码（H/M 开头，后接 8 位数字）'),
  },
]

/** What was typed as the certificate has it, and what is wrong with it. */
export function readCertificate(type: number, typed: string): { number: string; mistake: string } {
  const { demand, byPhotos, mistakeIn } = certificateTypes[type]!
  const text = typed.trim().toUpperCase()
  // Chinese keyboards write wide brackets around the last figure of a Hong Kong card.
  const number = byPhotos ? text.replace(/[\s()（）/-]/g, '') : text
  return { number, mistake: number ? mistakeIn(number) : demand }
}

/** The name as the certificate has it: keyboards write the dot between its parts in many ways. */
export const readName = (typed: string) => typed.trim().replace(/[•・‧]/g, '·')

export function nameMistake(typed: string) {
  const name = readName(typed)
  if (!name) return '请输入真实姓名'
  return /^[\p{Unified_Ideograph}A-Za-z·]{2,20}$/u.test(name) ? '' : '请输入正确的姓名格式'
}

/** The check character of GB 11643-1999. */
function hasRightEnd(number: string) {
  const sum = [...number.slice(0, 17)].reduce((sum, digit, place) => sum + Number(digit) * (2 ** (17 - place) % 11), 0)
  return '10X98765432'[sum % 11] === number[17]
}

function isHongKong(number: string) {
  if (!/^[A-Z]{1,2}\d{6}[\dA]$/.test(number)) return false
  const valueOf = (character: string) => (character === ' ' ? 36 : Number.parseInt(character, 36))
  const sum = [...number.padStart(9)].reduce((sum, character, place) => sum + valueOf(character) * (9 - place), 0)
  return sum % 11 === 0
}
