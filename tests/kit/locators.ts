import type { Locator, Page } from 'playwright-core'

export type Text = string | RegExp
type Role = Parameters<Page['getByRole']>[0]

const CONTROLS: Role[] = ['button', 'tab', 'switch', 'checkbox', 'radio', 'link', 'menuitem', 'option']

export const fits = (actual: unknown, wanted: Text) =>
  typeof actual === 'string' && (typeof wanted === 'string' ? actual === wanted : wanted.test(actual))

/** Finds only what the user sees in front: covered pages stay in the document. A string must fit whole. */
export function locatorsIn(page: Page, scope: Page | Locator = page) {
  const uncovered = page.locator('xpath=//*[not(ancestor::*[@data-route and not(@data-front)])]')
  const seen = (locator: Locator) => locator.filter({ visible: true }).and(uncovered)
  const role = (role: Role, name?: Text) => scope.getByRole(role, { name, exact: true })

  return {
    role,
    button: (name: Text) => role('button', name),
    /** Anything that can be tapped, by its name. */
    tappable: (name: Text) => CONTROLS.map((kind) => role(kind, name)).reduce((all, next) => all.or(next)),
    text: (text: Text) => seen(scope.getByText(text, { exact: true })),
    /** By placeholder or label. */
    field: (name: Text) =>
      seen(scope.getByPlaceholder(name, { exact: true }).or(scope.getByLabel(name, { exact: true }))),
    /** A picture by a part of its path. */
    picture: (path: string) => seen(scope.locator(`img[src*=${JSON.stringify(path)}]`)),
    css: (selector: string) => seen(scope.locator(selector)),
  }
}
