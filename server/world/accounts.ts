import { table, type Db } from '../core/table'
import { people } from './people'

/** What only the server knows of a person; the id is the person's. */
interface Account {
  id: number
  phoneCode: string
  password?: string
  wxOpenId?: string
  /** Whose code they entered. */
  invitedBy?: number
}

export const samplePassword = 'pellu123'
/** The WeChat user behind the sample person who has no phone number yet. */
const sampleOpenId = 'wechat-sample'

export const accounts = table<Account>(
  'accounts',
  ({ db }) =>
    db(people)
      .all()
      .map(({ id, phone }) => ({
        id,
        phoneCode: '86',
        password: samplePassword,
        wxOpenId: phone ? undefined : sampleOpenId,
      })),
  { always: true },
)

export const personByPhone = (db: Db, phone: string, phoneCode = '86') =>
  db(people).filter((person) => person.phone === phone && db(accounts).find(person.id)?.phoneCode === phoneCode)[0]

export function addPerson(db: Db, { phone = '', phoneCode = '86', wxOpenId }: Partial<Account> & { phone?: string }) {
  const person = db(people).add({
    name: `新朋友${phone.slice(-4) || Math.random().toString(36).slice(2, 6)}`,
    phone,
    profilePictureUrl: '',
    backgroundPictureUrl: '',
    personDescribe: '',
    gender: 2,
    birthday: '',
    ipAddress: '上海',
    certifyStatus: 0,
    isRealName: false,
    myInviteCode: '',
  })
  db(accounts).add({ id: person.id, phoneCode, wxOpenId })
  return person
}
