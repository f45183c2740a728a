import {createAction} from '@reduxjs/toolkit'

type StoredPhoto = {localUri?: string; photoId: string}

export const ACTION_STORE_COMMUNITY_PHOTO = createAction<StoredPhoto>(
  'photos/ACTION_STORE_COMMUNITY_PHOTO',
)

export const ACTION_STORE_PRIVATE_CHAT_PHOTO = createAction<StoredPhoto>(
  'photos/ACTION_STORE_PRIVATE_CHAT_PHOTO',
)
