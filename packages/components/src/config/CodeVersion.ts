/**
 * Increased whenever the back end has to distinguish the new JavaScript code from older versions.
 */
export const CodeVersionInfo = {CodeVersion: 108, CodeVersionSha: 'CODE_VERSION_SHA'} as const
export const {CodeVersion, CodeVersionSha} = CodeVersionInfo
