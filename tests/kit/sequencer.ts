import { BaseSequencer, type TestSpecification } from 'vitest/node'

const isWalk = (file: TestSpecification) => /[\\/]walk[\\/]/.test(file.moduleId)

/** The walks are short files that run for minutes. Ordered by size they come last, and leave most workers idle. */
export class WalksFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const sorted = await super.sort(files)
    return [...sorted.filter(isWalk), ...sorted.filter((file) => !isWalk(file))]
  }
}
