export const EditableImageState = {IDLE: 0, UPLOAD_ERROR: 2, UPLOADING: 1} as const
export type EditableImageState = (typeof EditableImageState)[keyof typeof EditableImageState]
