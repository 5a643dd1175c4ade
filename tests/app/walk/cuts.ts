// What a window is too small for: texts that are cut, and boxes that run off the screen.

/**
 * Sent to the page as text, so it may use nothing from around it. `names` are what users have typed: the only
 * texts that may end in "…". Returns nothing while a page or a pop-up is still on its way.
 */
export function findCuts(names: string[]) {
  // A strip slider's own box is shifted against what is seen of it.
  const CONTROL = 'button, input, textarea, [role=spinbutton], [role=slider]:not(.slider), .slider__picture'
  /** So many characters of a name must stay. */
  const ENOUGH = 6
  const AXES = [
    { start: 'left', end: 'right', overflow: 'overflowX', size: innerWidth },
    { start: 'top', end: 'bottom', overflow: 'overflowY', size: innerHeight },
  ] as const
  const [ACROSS] = AXES
  type Axis = (typeof AXES)[number]
  type Box = Record<Axis['start' | 'end'], number>

  if (document.querySelector('[class*=-enter-active], [class*=-leave-active]')) return undefined
  const endingAnimations = () =>
    document
      .getAnimations()
      .filter((each) => each.playState === 'running' && each.effect?.getComputedTiming().endTime !== Infinity)
  // The end of an inherited property's transition starts the children's.
  for (let running = endingAnimations(); running.length > 0; running = endingAnimations())
    running.forEach((each) => each.finish())

  const styleOf = (element: Element) => getComputedStyle(element)
  const sketch = (element: Element) => element.outerHTML.replace(/ data-v-\w+=""/g, '').slice(0, 100)
  const sticksOut = (box: Box, frame: Box, { start, end }: Axis, slack = 1) =>
    box[start] < frame[start] - slack || box[end] > frame[end] + slack

  /** What a scrolling box, a carousel or a wheel hides can be brought into view. */
  const scrolls = (frame: Element, axis: Axis) =>
    /auto|scroll/.test(styleOf(frame)[axis.overflow]) ||
    frame.matches(axis === ACROSS ? '.van-swipe' : '.van-picker-column')

  const clips = (frame: Element, axis: Axis) =>
    styleOf(frame)[axis.overflow] !== 'visible' || styleOf(frame).contentVisibility === 'auto'

  function isPainted(element: Element) {
    const { backgroundColor, backgroundImage, borderLeftWidth } = styleOf(element)
    return backgroundColor !== 'rgba(0, 0, 0, 0)' || backgroundImage !== 'none' || borderLeftWidth !== '0px'
  }

  /** A positioned element escapes the ancestors in between. */
  const holderOf = (element: Element) =>
    element instanceof HTMLElement && /absolute|fixed/.test(styleOf(element).position)
      ? element.offsetParent
      : element.parentElement

  /** The element and its holders, up to the first that scrolls. */
  function framesOf(element: Element | null, axis: Axis): Element[] {
    if (!element || element === document.body) return [document.documentElement]
    return scrolls(element, axis) ? [] : [element, ...framesOf(holderOf(element), axis)]
  }

  function innerBox(element: Element): Box {
    const { left, right, top, bottom } = element.getBoundingClientRect()
    const { paddingLeft, paddingRight } = styleOf(element)
    return { left: left + parseFloat(paddingLeft), right: right - parseFloat(paddingRight), top, bottom }
  }

  function cutText(text: Text) {
    const owner = text.parentElement!
    const em = parseFloat(styleOf(owner).fontSize)
    const range = document.createRange()
    /** A line's box is taller than its characters. */
    function inkOf(from: number, to: number): Box {
      range.setStart(text, from)
      range.setEnd(text, to)
      const { left, right, top, bottom } = range.getBoundingClientRect()
      return { left, right, top: top + em * 0.35, bottom: bottom - em * 0.35 }
    }

    const whole = inkOf(0, text.data.trimEnd().length)
    if (whole.left === whole.right) return []
    const cuts = AXES.flatMap((axis) =>
      framesOf(owner, axis).flatMap((frame) => {
        // A text that spills over its background is as hard to read as a clipped one.
        if (!clips(frame, axis) && !isPainted(frame) && !frame.matches('button')) return []
        const { textOverflow, webkitLineClamp } = styleOf(frame)
        const hasDots = axis === ACROSS ? textOverflow === 'ellipsis' : webkitLineClamp !== 'none'
        const box = hasDots ? innerBox(frame) : frame.getBoundingClientRect()
        return sticksOut(whole, box, axis, hasDots ? 0.05 : 1) ? { axis, box, hasDots } : []
      }),
    )
    const [cut] = cuts
    if (!cut) return []

    let count = 0
    while (count < text.length && !sticksOut(inkOf(count, count + 1), cut.box, cut.axis, 0.05)) count++
    const full = text.data.trim()
    if (!cut.hasDots) return `"${full.slice(0, 40)}" doesn't fit its box: ${sketch(owner)}`
    // The dots take a character's place.
    const kept = text.data.slice(0, Math.max(0, count - 1)).trim()
    const losesNameOnly = names.some((name) => full.endsWith(name) && full.length - name.length < kept.length)
    return losesNameOnly && kept.length >= ENOUGH
      ? []
      : `"${full.slice(0, 40)}" reads "${kept}…": ${sketch(owner)}`
  }

  /** What is typed can be scrolled to, but a figure and a placeholder are read at a glance. */
  function cutField(field: HTMLInputElement) {
    if (document.documentElement.matches('.phone') && parseFloat(styleOf(field).fontSize) < 16)
      return `iOS zooms into this field: ${sketch(field)}`
    const text = field.value === '' ? field.placeholder : /^[-\d.]+$/.test(field.value) ? field.value : ''
    const pen = document.createElement('canvas').getContext('2d')!
    const { fontWeight, fontSize, fontFamily } = getComputedStyle(field, field.value ? null : '::placeholder')
    pen.font = `${fontWeight} ${fontSize} ${fontFamily}`
    const { left, right } = innerBox(field)
    return text && pen.measureText(text).width > right - left + 1 ? `"${text}" doesn't fit its field` : []
  }

  /** A picture may be cropped by its card, but not by the screen's edge; a control only by a round pad. */
  function cutBox(element: Element) {
    const isControl = element.matches(CONTROL)
    if (!isControl && !isPainted(element) && !element.matches('img, svg, canvas, video')) return []
    const box = element.getBoundingClientRect()
    if (box.width === 0 || box.height === 0) return []
    const isCut = AXES.some((axis) => {
      const frame = framesOf(holderOf(element), axis).find(
        (frame) => clips(frame, axis) && sticksOut(box, frame.getBoundingClientRect(), axis),
      )
      if (!frame) return false
      if (isControl) return styleOf(frame).borderRadius !== '50%'
      const { [axis.start]: start, [axis.end]: end } = frame.getBoundingClientRect()
      return (start <= 0 && box[axis.start] < -1) || (end >= axis.size && box[axis.end] > end + 1)
    })
    return isCut ? `It runs off the screen or out of its box: ${sketch(element)}` : []
  }

  return [...document.body.querySelectorAll('*')]
    .filter((element) => element.checkVisibility({ visibilityProperty: true, opacityProperty: true }))
    .filter((element) => !element.closest('[inert]'))
    .flatMap((element) => [
      cutBox(element),
      element instanceof HTMLInputElement ? cutField(element) : [],
      ...[...element.childNodes].map((node) =>
        node instanceof Text && node.data.trim() ? cutText(node) : [],
      ),
    ])
    .flat()
}
