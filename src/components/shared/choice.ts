/** One of the things that a tab strip, a menu or a picker offers. */
export interface Choice<Value = string | number> {
  value: Value
  label: string
}
