import { openPage } from '@/platform/pageStack'

/** The pages that belong to a tab of the main frame rise over it. True, so that a menu closes. */
export function openOverHome(route: string, parameters?: object) {
  void openPage(route, parameters, { animation: 'slide-in-bottom' })
  return true
}
