/**
 * Keeps a first-come list of declared flags that the validation of experiments looks names up in.
 * Flags add themselves when constructed, so a flag must exist before experiments that set it are
 * checked.
 */
type DeclaredFlag = {readonly name: string}
type DeclaredStringFlag = DeclaredFlag & {readonly supportedValues: readonly string[] | null}

/** Lists all declared flags, to check that experiments only set existing ones. */
export class ExperimentFlagRegistry {
  private static instance: ExperimentFlagRegistry | undefined
  private readonly booleanFlags = new Map<string, DeclaredFlag>()
  private readonly stringFlags = new Map<string, DeclaredStringFlag>()

  static getInstance() {
    return (ExperimentFlagRegistry.instance ??= new ExperimentFlagRegistry())
  }

  addBooleanFlag(flag: DeclaredFlag) {
    // The first flag with a name stays; a later one is ignored, also with other settings.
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
