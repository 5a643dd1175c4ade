/**
 * Types the browser helpers for TypeScript callers; finding no browser gives undefined.
 */
export function findBrowser(needs?: { hasNotifications?: boolean }): string | undefined
export function installBrowser(): void
