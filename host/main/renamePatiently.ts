/*
 * Renames by way of patiently, which tries again while something holds the file.
 */
import { rename } from 'node:fs/promises'
import { patiently } from './patiently.ts'

export const renamePatiently = (from: string, to: string): Promise<void> => patiently(() => rename(from, to))
