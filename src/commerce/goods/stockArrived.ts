import type { Goods } from '@/api/goods'

/** Sales leave the total of a goods alone: only a newly typed stock changes it. */
export const stockArrived = (before: Goods, now: Goods): 'residue'[] => (before.total === now.total ? [] : ['residue'])
