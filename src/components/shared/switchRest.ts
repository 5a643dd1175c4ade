const REST_MS = 500

/** After a tap on a switch that showed on, all switches of its kind ignore taps for a moment. */
function restingKind() {
  let restsSince = -Infinity
  return {
    acceptsTap(showsOn: boolean) {
      const now = performance.now()
      if (now - restsSince < REST_MS) return false
      if (showsOn) restsSince = now
      return true
    },
  }
}

export const phoneSwitches = restingKind()
export const padSwitches = restingKind()
