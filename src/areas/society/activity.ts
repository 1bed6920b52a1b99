import { publisher } from '@/utils/codes'

export const publisherLabels: Partial<Record<number, string>> = {
  [publisher.official]: '官方',
  [publisher.society]: '社长',
}
