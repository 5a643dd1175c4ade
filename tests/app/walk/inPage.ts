// What the walker reads and taps with. It runs inside the page, since asking from outside takes ten times as long.
import type { Tap } from './trail'

declare global {
  interface Window {
    walker: ReturnType<typeof createWalker>
  }
}

/** Sent to the page as text, so it may use nothing from around it. */
export function createWalker() {
  const ROLES =
    'button tab switch checkbox radio link menuitem menuitemradio option slider spinbutton textbox'
  const CONTROLS = `button, a[href], input, select, textarea, ${ROLES.split(' ').map((role) => `[role=${role}]`)}`
  const WAYS_OUT = ['关闭窗口', '返回', '取消', '挂断', '拒绝', '关闭']
  const START_PAGE = /^\/(blank|pages\/index\/.*|pages\/login\/login)$/
  const NONSENSE = /.{0,20}(undefined|NaN|\[object \w+\]|\bnull\b|Infinity|Invalid Date).{0,20}/

  const isShown = (element: Element) =>
    element.checkVisibility({ visibilityProperty: true }) && !element.closest('[aria-hidden=true], [inert]')
  const all = (selector: string, scope: ParentNode = document) => [
    ...scope.querySelectorAll<HTMLElement>(selector),
  ]
  const shown = (selector: string, scope?: ParentNode) => all(selector, scope).filter(isShown)
  const tidy = (text?: string | null) => (text ?? '').replace(/\s+/g, ' ').trim()
  const sketch = (element: Element) => element.outerHTML.replace(/ data-v-\w+=""/g, '').slice(0, 140)

  const front = () => all('[data-front]')[0] ?? document.body
  const route = () => front().dataset.route ?? ''
  const dialogs = () => shown('[role=dialog], [role=alertdialog]')
  const topLayer = () =>
    dialogs().find((each) => each.closest('.feedback-layer')) ?? dialogs().pop() ?? front()

  function nameOf(control: HTMLElement) {
    const labels = [
      ...tidy(control.getAttribute('aria-labelledby'))
        .split(' ')
        .map((id) => id && document.getElementById(id)),
      ...((control as HTMLInputElement).labels ?? []),
    ]
    const isNamedByContent = !control.matches(
      'select, textarea, [role=slider], [role=spinbutton], [role=textbox]',
    )
    return (
      [
        control.ariaLabel,
        labels.map((label) => label && label.textContent).join(' '),
        // A card far below the screen isn't laid out, and has no inner text.
        isNamedByContent ? control.innerText || control.textContent : '',
        all('img[alt], [aria-label]', control)
          .map((part) => part.ariaLabel ?? part.getAttribute('alt'))
          .join(' '),
        control.title,
        control.getAttribute('placeholder'),
      ]
        .map(tidy)
        .find(Boolean) ?? ''
    )
  }

  const controls = (layer = topLayer()) =>
    shown(CONTROLS, layer).map((control) => ({ control, name: nameOf(control) }))

  function type(text: string) {
    const [field] = shown('input', topLayer()) as HTMLInputElement[]
    if (!field) return false
    field.value = text
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
    if (field.form) field.form.requestSubmit()
    else
      for (const kind of ['keydown', 'keyup'])
        field.dispatchEvent(new KeyboardEvent(kind, { key: 'Enter', bubbles: true }))
    return true
  }

  /** Strips of tabs and chips are meant to scroll; whatever is as tall as a page's body is not. */
  function scrollsSideways(element: HTMLElement) {
    if (element.clientHeight < 240 || element.scrollWidth <= element.clientWidth + 1) return false
    return element === document.documentElement || /auto|scroll/.test(getComputedStyle(element).overflowX)
  }

  function nonsense() {
    const attributes = shown(
      '[aria-label], [aria-valuetext], [aria-valuenow], [placeholder], [style], img, svg *',
    ).flatMap((element) =>
      [...element.attributes].filter(({ name }) => name !== 'class').map(({ value }) => value),
    )
    const typed = shown('input, textarea').map((field) => (field as HTMLInputElement).value)
    const texts = [document.body.innerText, ...attributes, ...typed].filter(
      (text) => !text.startsWith('data:'),
    )
    return texts.flatMap((text) => NONSENSE.exec(text)?.[0] ?? [])
  }

  async function workEverything() {
    const layer = topLayer()
    for (const { control, name } of controls()) {
      if (topLayer() !== layer) break
      if (!control.isConnected || !isShown(control) || /^(关闭窗口|返回|设备设置)$/.test(name)) continue
      if (control.matches('[role=slider]')) {
        for (const kind of ['keydown', 'keyup'])
          control.dispatchEvent(new KeyboardEvent(kind, { key: 'End' }))
      } else control.click()
      // Vue draws in a microtask.
      for (let turn = 0; turn < 3; turn++) await Promise.resolve()
    }
    return true
  }

  /** A long name may have pushed it off the screen, or lie over it. A toast is soon gone. */
  function isWithinReach(control: HTMLElement) {
    const { x, y, width, height } = control.getBoundingClientRect()
    const under = control.ownerDocument.elementsFromPoint(x + width / 2, y + height / 2)
    return control.contains(under.find((element) => !element.closest('.notice-place')) ?? null)
  }

  /** A disabled control is waited for: another whose name is less like it may do something else. */
  function find(tap: string) {
    const found = controls()
    const alike = (isLike: (name: string) => boolean) => found.filter(({ name }) => isLike(name))
    const best = [
      alike((name) => name === tap).reverse(),
      // A card has a key that bears the device's name alone, and a face that says more.
      alike((name) => name.startsWith(tap.replace(/…$/, '')) && `${name}…` !== tap),
      alike((name) => name.includes(tap)),
    ].find((each) => each.length > 0)
    return best?.find(({ control }) => !control.matches(':disabled'))
  }

  let layersOnLeaving: Element[] | undefined

  return {
    controlNames: () => controls().map(({ name }) => name.slice(0, 24)),

    offers: (tap: Tap) => tap === '*' || typeof tap !== 'string' || find(tap) !== undefined,

    /** False when there is nothing of that name. */
    tap(tap: Tap) {
      layersOnLeaving = undefined
      if (tap === '*') return workEverything()
      if (typeof tap !== 'string') return type(tap.type)
      const target = find(tap)
      target?.control.scrollIntoView({ block: 'nearest', inline: 'nearest' })
      target?.control.click()
      return target !== undefined
    },

    look: () => ({
      route: route(),
      isMasked: all('.feedback-layer [role=status]').length > 0,
      toasts: window.shownToasts.splice(0),
      nonsense: nonsense(),
      brokenPictures: (shown('img') as HTMLImageElement[])
        .filter((img) => img.complete && img.naturalWidth === 0)
        .map(sketch),
      nameless: [...new Set([front(), ...dialogs()])]
        .flatMap(controls)
        .filter(({ name }) => !name)
        .map(({ control }) => sketch(control)),
      sideways: all('html, body *').filter(scrollsSideways).filter(isShown).map(sketch),
      hasMarkup: all('[data-markup]').length > 0,
      isPlainDevice: document.body.innerText.includes('该设备没有控制页面'),
      isEmpty: tidy(topLayer().innerText) === '' && controls().length + shown('iframe', front()).length === 0,
      address: location.href + JSON.stringify(history.state),
      stored: { ...localStorage, ...sessionStorage } as Record<string, string>,
    }),

    /**
     * One step back towards the starting page, using only what is on screen: many phones have no back key.
     * True when there.
     */
    stepOut() {
      if (START_PAGE.test(route()) && dialogs().length === 0) {
        layersOnLeaving = undefined
        return true
      }
      layersOnLeaving ??= all('[role=dialog], [role=alertdialog]')
      const layer = topLayer()
      const found = controls((shown('iframe', layer)[0] as HTMLIFrameElement)?.contentDocument?.body ?? layer)
      const named = (wanted: string) => found.find(({ name }) => name.replace(' ', '') === wanted)
      // Leaving may be asked about.
      const consent = layer !== front() && !layersOnLeaving.includes(layer) ? named('确定') : undefined
      const wayOut = WAYS_OUT.map((way) => named(way)).find(Boolean)
      const mask = layer.previousElementSibling?.closest<HTMLElement>('.popup__mask')
      const onlyAnswer = layer !== front() && found.length === 1 ? found[0] : undefined
      const control = (consent ?? wayOut ?? onlyAnswer)?.control ?? mask
      if (control && (control === mask || isWithinReach(control))) control.click()
      return false
    },
  }
}

export type Sight = ReturnType<Window['walker']['look']>
