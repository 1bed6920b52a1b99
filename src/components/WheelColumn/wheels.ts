import type { InjectionKey } from 'vue'

/** The picker's columns: each call makes one tell the row that it is turned to. */
export const wheelsKey: InjectionKey<Set<() => void>> = Symbol('wheels')
