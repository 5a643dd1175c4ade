import type { HistoryRow } from '@/types/deviceRecords'
import { readHistoryRows } from './historyDays'
import { asWholeNumber } from './values'

const PAGE_SIZE = 50

/** What a list holds of a history. */
export interface HistoryPages {
  rows: readonly HistoryRow[]
  /** The last page taken; 0 before the first. */
  pageNum: number
  /** The rows of all pages together, as that page told. */
  historyCount: number
}

export const NO_PAGES: HistoryPages = { rows: [], pageNum: 0, historyCount: 0 }

export const hasMorePages = ({ pageNum, historyCount }: HistoryPages) =>
  pageNum < Math.ceil(historyCount / PAGE_SIZE)

/** A frame without a page is the complete list, so nothing more is to be had. */
export const isWholeList = ({ page }: Record<string, unknown>) => page === undefined || page === null

/** Each row recorded since the last page has pushed one that is already shown onto this page. */
function withoutRepeats(rows: HistoryRow[], shown: readonly HistoryRow[], recordedSince: number) {
  const isShown = (row: HistoryRow) =>
    shown.some(({ time, value }) => time === row.time && value === row.value)
  return rows.filter((row, at) => at >= recordedSince || !isShown(row))
}

/** The list after a frame's payload, or nothing when the frame is not for it. `wanted` is the page asked for. */
export function takePage(
  held: HistoryPages,
  payload: Record<string, unknown>,
  wanted: number | undefined,
): HistoryPages | undefined {
  const rows = readHistoryRows(payload.historyList)
  if (isWholeList(payload)) return rows.length > 0 ? { ...NO_PAGES, rows } : held

  const pageNum = asWholeNumber(payload.page)
  const historyCount = asWholeNumber(payload.count) ?? rows.length
  // After two quick restarts the older answer comes first, and the newer one holds the row that matters.
  if (pageNum === 1 && held.pageNum === 1 && historyCount > held.historyCount) {
    return { rows, pageNum, historyCount }
  }
  if (pageNum === undefined || pageNum !== wanted) return undefined
  if (pageNum === 1) return { rows, pageNum, historyCount }

  const fresh =
    held.rows.length < historyCount ? withoutRepeats(rows, held.rows, historyCount - held.historyCount) : []
  return { rows: [...held.rows, ...fresh], pageNum, historyCount }
}
