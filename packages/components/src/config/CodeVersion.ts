/** Raised with every change of the script that the back end has to tell apart. */
export const CodeVersionInfo = {CodeVersion: 108, CodeVersionSha: 'CODE_VERSION_SHA'} as const
export const {CodeVersion, CodeVersionSha} = CodeVersionInfo
