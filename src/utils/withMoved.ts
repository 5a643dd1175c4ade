/** The list after a drag: one item has moved, and those between have made room. */
export function withMoved<Item>(items: readonly Item[], oldIndex: number, newIndex: number) {
  const moved = [...items]
  moved.splice(newIndex, 0, ...moved.splice(oldIndex, 1))
  return moved
}
