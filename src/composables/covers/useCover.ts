import { computed, reactive, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { Equipment } from '@/types/records'
import { FULL_RANGE } from '@/utils/covers/positions'
import type { CoverAction } from '@/utils/covers/wiring'
import type { Bounds } from '@/utils/deviceFunctions'
import type { Motor, MotorReport } from './useMotor'
import type { Mover } from './useRun'

export type CoverButton = CoverAction | 'best'

export interface CoverOptions {
  /** The position that "开" drives to. */
  openAt?: 0 | 100
  /** The slider runs between the device's own bounds. */
  ownBounds?: boolean
  /** The picture starts moving at the tap, and goes back when the command fails. */
  movesAtTap?: boolean
  /** How long the picture takes for a command. By default one percent takes one tick. */
  durationTo?: (target: number, cause: 'button' | 'position') => number
  /** What the picture does while a finger chooses a position. */
  whileHeld?: 'follows' | 'trails' | 'waits'
  highlightsAt?: 'tap' | 'reply'
  /** A reported switch highlights its button, any other report the pause. */
  reportsHighlight?: boolean
  /** Any report but that of the switch stops the animation. */
  reportsStop?: boolean
  /** Without a position, a reported switch puts the picture at that end. */
  switchPlaces?: MaybeRefOrGetter<boolean>
  /** In place of putting the picture at a reported position. */
  showReported?: (position: number) => void
  /** In place of putting the picture at the end that the switch names, when a record is read. */
  showSwitched?: (position: number) => void
  pauseStops?: () => boolean
  /** False while positions mean nothing to the device. */
  knowsPositions?: () => boolean
}

/** What `PhoneCover` and `PadCover` need of any cover. */
export interface CoverControls {
  /** The position as a number: the one being dragged, else the last sent or reported; nothing while it isn't known. */
  figure: number | undefined
  hasPosition: boolean
  /** Where the slider runs; nothing while there is no position that it could set. */
  bounds: Bounds | undefined
  highlighted: CoverButton | undefined
  isHeld: boolean
  press(button: CoverButton): unknown
  hold(position: number): void
  release(position: number): unknown
  letGo(): void
}

/** A cover: a motor, the picture that follows it, its number and its highlighted button. */
export function useCover(
  device: MaybeRefOrGetter<Equipment>,
  motor: Motor,
  picture: Mover,
  options: CoverOptions = {},
) {
  const { openAt = 0, whileHeld = 'follows', movesAtTap, highlightsAt, reportsHighlight } = options
  const { knowsPositions = () => true, pauseStops = () => true } = options
  const { showReported = picture.place, showSwitched = picture.place } = options
  const begin = useLatest()

  const figure = ref<number>()
  const highlighted = ref<CoverButton | undefined>(highlightsAt || reportsHighlight ? 'pause' : undefined)
  const isHeld = ref(false)
  let beforeHold: { figure?: number; picture?: number } = {}
  /** A refused position stays on screen until the device's next report. */
  let showsRefusedPosition = false

  const bounds = computed(() =>
    motor.hasPosition ? (options.ownBounds && motor.bounds) || FULL_RANGE : undefined,
  )
  const takesPositions = computed(() => motor.hasPosition && knowsPositions())
  const reported = computed(() => (takesPositions.value ? motor.position : undefined))
  const endOf = (isOpen: boolean) => (isOpen ? openAt : 100 - openAt)

  function read() {
    if (isHeld.value) return
    showsRefusedPosition = false
    figure.value = reported.value
    if (takesPositions.value) picture.place(reported.value)
    else showSwitched(endOf(motor.isOpen))
  }

  function handleReport(report: MotorReport) {
    if (options.reportsStop && report !== 'switch') picture.stop()
    if (reportsHighlight && report !== 'switch') highlighted.value = 'pause'
    else if (reportsHighlight && motor.isSwitchKnown) highlighted.value = motor.isOpen ? 'open' : 'close'
    if (isHeld.value) return

    if (reported.value === undefined) {
      if (report === 'switch' && toValue(options.switchPlaces)) picture.place(endOf(motor.isOpen))
    } else if (report === 'position' || showsRefusedPosition) {
      showsRefusedPosition = false
      figure.value = reported.value
      showReported(reported.value)
    }
  }

  watch([() => toValue(device), knowsPositions], read, { immediate: true })
  motor.onReport(handleReport)

  /** Sends a command and lets the picture follow, at the tap or once it is accepted. */
  async function command(send: () => Promise<boolean>, move: () => void, stoodAt = picture.position) {
    const isLatest = begin()
    if (movesAtTap) move()
    const isAccepted = await send()
    if (isHeld.value) return isAccepted
    if (isAccepted && !movesAtTap) move()
    if (!isAccepted && movesAtTap && isLatest()) {
      picture.place(reported.value ?? stoodAt)
      figure.value = reported.value
    }
    return isAccepted
  }

  function runTo(target: number, cause: 'button' | 'position') {
    if (knowsPositions()) picture.runTo(target, options.durationTo?.(target, cause))
  }

  async function press(button: CoverButton) {
    if (highlightsAt === 'tap') highlighted.value = button
    if (button === 'best' || !motor.can(button)) return false
    const isAccepted = await command(
      () => motor.send(button),
      () => (button === 'pause' ? pauseStops() && picture.stop() : runTo(endOf(button === 'open'), 'button')),
    )
    if (isAccepted && highlightsAt === 'reply') highlighted.value = button
    return isAccepted
  }

  async function goTo(position: number, stoodAt?: number) {
    if (!motor.hasPosition) return false
    return command(
      () => motor.sendPosition(position),
      () => runTo(position, 'position'),
      stoodAt,
    )
  }

  function grip() {
    if (!isHeld.value) beforeHold = { figure: figure.value, picture: picture.position }
    isHeld.value = true
  }

  /** A finger on the picture itself. */
  function pull(position: number) {
    grip()
    picture.place(position)
  }

  function hold(position: number) {
    grip()
    if (whileHeld === 'follows') pull(position)
    if (whileHeld === 'trails') picture.runTo(position)
    figure.value = position
  }

  /** Ends the drag and keeps its value on screen, without sending it. */
  function leave(position: number | undefined) {
    isHeld.value = false
    figure.value = position
  }

  async function release(position: number) {
    leave(position)
    const isAccepted = await goTo(position, beforeHold.picture)
    // A picture that moves at the tap has gone back already.
    showsRefusedPosition = !isAccepted && !movesAtTap
  }

  /** The gesture was cancelled. */
  function letGo() {
    if (!isHeld.value) return
    picture.place(reported.value ?? beforeHold.picture)
    leave(reported.value ?? beforeHold.figure)
  }

  const hasPosition = computed(() => motor.hasPosition)
  const state = { figure, hasPosition, bounds, highlighted, isHeld }
  return reactive({ ...state, press, goTo, pull, hold, leave, release, letGo })
}

/** The controls of a cover, with some of them replaced. */
export const refinedControls = (cover: () => CoverControls, own: () => Partial<CoverControls>) =>
  computed<CoverControls>(() => ({ ...cover(), ...own() }))
