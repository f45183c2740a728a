/*
 * Keeps flags by name in one shared registry, with boolean and string flags in separate maps.
 */
import type {BooleanFlag, StringFlag} from './flags'

/** Knows every declared flag, so that an experiment can't set one that doesn't exist. */
export class ExperimentFlagRegistry {
  private static instance: ExperimentFlagRegistry | undefined
  private readonly booleanFlags = new Map<string, BooleanFlag>()
  private readonly stringFlags = new Map<string, StringFlag>()

  static getInstance() {
    // Created at the first call, so flags can register in whatever order their modules load.
    return (ExperimentFlagRegistry.instance ??= new ExperimentFlagRegistry())
  }

  addBooleanFlag(flag: BooleanFlag) {
    // The first flag with a name stays. A second one with the same name is ignored.
    if (!this.booleanFlags.has(flag.name)) this.booleanFlags.set(flag.name, flag)
  }

  addStringFlag(flag: StringFlag) {
    if (!this.stringFlags.has(flag.name)) this.stringFlags.set(flag.name, flag)
  }

  getBooleanFlag(name: string) {
    return this.booleanFlags.get(name)
  }

  getStringFlag(name: string) {
    return this.stringFlags.get(name)
  }
}
