/*
 * Turns columns of texts into choices whose value equals their label.
 */
import type { Choice } from '@/components/shared/choice'

export const asChoices = (columns: string[][]): Choice<string>[][] =>
  columns.map((column) => column.map((text) => ({ value: text, label: text })))
