type DeclaredFlag = {readonly name: string}
type DeclaredStringFlag = DeclaredFlag & {readonly supportedValues: readonly string[] | null}

/** Knows every declared flag, so that an experiment can't set one that doesn't exist. */
export class ExperimentFlagRegistry {
  private static instance: ExperimentFlagRegistry | undefined
  private readonly booleanFlags = new Map<string, DeclaredFlag>()
  private readonly stringFlags = new Map<string, DeclaredStringFlag>()

  static getInstance() {
    return (ExperimentFlagRegistry.instance ??= new ExperimentFlagRegistry())
  }

  addBooleanFlag(flag: DeclaredFlag) {
    if (!this.booleanFlags.has(flag.name)) this.booleanFlags.set(flag.name, flag)
  }

  addStringFlag(flag: DeclaredStringFlag) {
    if (!this.stringFlags.has(flag.name)) this.stringFlags.set(flag.name, flag)
  }

  getBooleanFlag(name: string) {
    return this.booleanFlags.get(name)
  }

  getStringFlag(name: string) {
    return this.stringFlags.get(name)
  }
}
