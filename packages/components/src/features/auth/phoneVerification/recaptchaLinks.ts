export const GOOGLE_RECAPTCHA_PRIVACY_LINK = 'https://policies.google.com/privacy'
export const GOOGLE_RECAPTCHA_TOS_LINK = 'https://policies.google.com/terms'
