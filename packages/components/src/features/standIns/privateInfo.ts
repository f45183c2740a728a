import type {ReactNode} from 'react'

/** Waits for the account area: no group asks its members for private information yet. */
export type PrivateInfoFormValues = Readonly<Record<string, unknown>>
export type PrivateInfoFormState = {submit: () => Promise<void>}

const noAnswers: PrivateInfoFormValues = Object.freeze({})

/** Hands out the state of the form; `onSubmit` gets answers that are valid. */
export const PrivateInfoFormProvider = (props: {
  children: (formState: PrivateInfoFormState) => ReactNode
  onSubmit: (values: PrivateInfoFormValues) => Promise<void>
}) => props.children({submit: () => props.onSubmit(noAnswers)})

export const PrivateInfoForm: (props: {
  context?: string
  formProps: PrivateInfoFormState
}) => ReactNode = () => null
