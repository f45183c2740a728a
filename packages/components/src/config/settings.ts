/**
 * Build settings: keys, hosts and URLs. Each is an environment variable, documented in
 * packages/app/.env.example; the bundler inlines its value. No default is a secret, and without its
 * key a service is disabled.
 */
const text = (value: string | undefined, fallback = '') => value || fallback

export const BuildSettings = {
  BUILD_VARIANT: text(process.env.EXPO_PUBLIC_BUILD_VARIANT),
  BUILD_VARIANT_STRING: text(process.env.EXPO_PUBLIC_BUILD_VARIANT, 'prod'),
  EMULATOR_HOST: text(process.env.EXPO_PUBLIC_EMULATOR_HOST, 'localhost'),
  EMULATOR_PORT_OFFSET: Number(process.env.EXPO_PUBLIC_EMULATOR_PORT_OFFSET || 0),
}

export const ServiceKeys = {
  AMPLITUDE_API_KEY_AUTHENTICATED: text(process.env.EXPO_PUBLIC_AMPLITUDE_API_KEY_AUTHENTICATED),
  AMPLITUDE_API_KEY_COMMUNITIES: text(process.env.EXPO_PUBLIC_AMPLITUDE_API_KEY_COMMUNITIES),
  AMPLITUDE_API_KEY_MARKETPLACES: text(process.env.EXPO_PUBLIC_AMPLITUDE_API_KEY_MARKETPLACES),
  /** Without it, the app doesn't offer Apple Pay. */
  APPLE_PAY_MERCHANT_ID: text(process.env.EXPO_PUBLIC_APPLE_PAY_MERCHANT_ID),
  BUNNY_STREAM_API_KEY: text(process.env.EXPO_PUBLIC_BUNNY_STREAM_API_KEY),
  BUNNY_STREAM_PULL_ZONE: text(process.env.EXPO_PUBLIC_BUNNY_STREAM_PULL_ZONE),
  BUNNY_STREAM_VIDEO_LIBRARY_ID: Number(process.env.EXPO_PUBLIC_BUNNY_STREAM_VIDEO_LIBRARY_ID || 0),
  FACEBOOK_APP_ID: text(process.env.EXPO_PUBLIC_FACEBOOK_APP_ID),
  GIPHY_API_KEY: text(process.env.EXPO_PUBLIC_GIPHY_API_KEY),
  GIPHY_HOST: text(process.env.EXPO_PUBLIC_GIPHY_HOST, 'https://api.giphy.com'),
  GOOGLE_PLACES_API_KEY: text(process.env.EXPO_PUBLIC_GOOGLE_PLACES_API_KEY),
  GOOGLE_SIGN_IN_WEB_CLIENT_ID: text(process.env.EXPO_PUBLIC_GOOGLE_SIGN_IN_WEB_CLIENT_ID),
  MIXPANEL_PROJECT_TOKEN: text(process.env.EXPO_PUBLIC_MIXPANEL_PROJECT_TOKEN),
  SENTRY_DSN: text(process.env.EXPO_PUBLIC_SENTRY_DSN),
  STRIPE_CONNECT_ACCOUNT_ID: text(process.env.EXPO_PUBLIC_STRIPE_CONNECT_ACCOUNT_ID),
  STRIPE_PREMIUM_PRODUCT_ID: text(process.env.EXPO_PUBLIC_STRIPE_PREMIUM_PRODUCT_ID),
  STRIPE_PUBLISHABLE_KEY: text(process.env.EXPO_PUBLIC_STRIPE_PUBLISHABLE_KEY),
  WEB_RECAPTCHA_KEY: text(process.env.EXPO_PUBLIC_WEB_RECAPTCHA_KEY),
}

export const StatsigClientKey = text(process.env.EXPO_PUBLIC_STATSIG_CLIENT_KEY)

export const FirebaseSettings = {
  apiKey: text(process.env.EXPO_PUBLIC_FIREBASE_API_KEY, 'local'),
  appId: text(process.env.EXPO_PUBLIC_FIREBASE_APP_ID, '1:1:web:1'),
  databaseURL: text(process.env.EXPO_PUBLIC_FIREBASE_DATABASE_URL),
  functionsRegion: text(process.env.EXPO_PUBLIC_FIREBASE_FUNCTIONS_REGION, 'us-central1'),
  installationsHost: text(
    process.env.EXPO_PUBLIC_FIREBASE_INSTALLATIONS_HOST,
    'https://firebaseinstallations.googleapis.com',
  ),
  projectId: text(process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID, 'demo-zorvi'),
  storageBucket: text(process.env.EXPO_PUBLIC_FIREBASE_STORAGE_BUCKET, 'demo-zorvi.appspot.com'),
}

/**
 * The hosts of stored images, and of the image CDN that resizes them. Without a CDN, the app loads
 * the original images.
 */
export const ImageCdn = {
  /** Replaces the host of the storage's download URLs. */
  downloadCdn: text(process.env.EXPO_PUBLIC_IMAGE_CDN_DOWNLOAD),
  /** The common prefix of both CDN URLs. */
  prefix: text(process.env.EXPO_PUBLIC_IMAGE_CDN_PREFIX),
  storageApi: text(process.env.EXPO_PUBLIC_STORAGE_API, 'https://storage.googleapis.com'),
  /** Replaces the host of the storage's API URLs. */
  storageApiCdn: text(process.env.EXPO_PUBLIC_IMAGE_CDN_API),
  storageDownload: text(
    process.env.EXPO_PUBLIC_STORAGE_DOWNLOAD,
    'https://firebasestorage.googleapis.com',
  ),
}

/** The defaults use the reserved domain ".example". */
export const Hosts = {
  authBeta: text(process.env.EXPO_PUBLIC_AUTH_HOST_BETA, 'auth-beta.zorvi.example'),
  authProduction: text(process.env.EXPO_PUBLIC_AUTH_HOST_PRODUCTION, 'auth.zorvi.example'),
  /** The host of groups' short links. */
  groupLink: text(process.env.EXPO_PUBLIC_GROUP_LINK_HOST, 'zorvi.example'),
  /** The product's web domain; link hosts are its subdomains. */
  link: text(process.env.EXPO_PUBLIC_LINK_DOMAIN, 'zorvi.example'),
  linkLegacy: text(process.env.EXPO_PUBLIC_LINK_HOST_LEGACY, 'zorvi.links.example'),
  linkLegacyDevelopment: text(
    process.env.EXPO_PUBLIC_LINK_HOST_LEGACY_DEVELOPMENT,
    'zorvi-dev.links.example',
  ),
  linkSecond: text(process.env.EXPO_PUBLIC_LINK_DOMAIN_SECOND, 'zorvi-groups.example'),
  /** A social network's link shortener, which appears as referrer. */
  socialLinkShortener: text(process.env.EXPO_PUBLIC_SOCIAL_LINK_SHORTENER),
  webAlpha: text(process.env.EXPO_PUBLIC_WEB_HOST_ALPHA, 'alpha.zorvi.example'),
  webBeta: text(process.env.EXPO_PUBLIC_WEB_HOST_BETA, 'beta.zorvi.example'),
  webDemo: text(process.env.EXPO_PUBLIC_WEB_HOST_DEMO, 'demo.zorvi.example'),
  webE2e: text(process.env.EXPO_PUBLIC_WEB_HOST_E2E, 'e2e.zorvi.example'),
  webProduction: text(process.env.EXPO_PUBLIC_WEB_HOST_PRODUCTION, 'app.zorvi.example'),
}

export const Addresses = {
  /** The app's id in Apple's App Store. */
  appStoreId: text(process.env.EXPO_PUBLIC_APP_STORE_ID),
  /** The payment provider's site where groups connect their payout account. */
  connect: text(process.env.EXPO_PUBLIC_STRIPE_CONNECT_ADDRESS, 'https://connect.stripe.com'),
  exampleEmail: text(process.env.EXPO_PUBLIC_EXAMPLE_EMAIL, 'you@zorvi.example'),
  exampleLink: text(process.env.EXPO_PUBLIC_EXAMPLE_LINK, 'https://www.zorvi.example'),
  /** Explains where to find a Mailchimp API key. */
  mailchimpHelp: text(
    process.env.EXPO_PUBLIC_MAILCHIMP_HELP,
    'https://mailchimp.com/help/about-api-keys/',
  ),
  /** Creates short links; without it, long links are shared. */
  shortLinkService: text(process.env.EXPO_PUBLIC_SHORT_LINK_SERVICE),
  support: text(process.env.EXPO_PUBLIC_SUPPORT_EMAIL, 'support@zorvi.example'),
  /** The product's website, with its terms, privacy notice and help pages. */
  website: text(process.env.EXPO_PUBLIC_WEBSITE, 'https://www.zorvi.example'),
}

/**
 * The data fields of a push that contain the notification, as named by the back end that sends it.
 */
export const NotificationDataKeys = {
  description: text(process.env.EXPO_PUBLIC_NOTIFICATION_DATA_KEY, 'notification'),
  options: text(process.env.EXPO_PUBLIC_NOTIFICATION_OPTIONS_KEY, 'notificationOptions'),
}

/** Default images. */
export const DefaultPictures = {
  /** Shown when asking for access to the user's contacts. */
  contacts: text(process.env.EXPO_PUBLIC_CONTACTS_PICTURE),
  event: text(process.env.EXPO_PUBLIC_DEFAULT_EVENT_PICTURE),
  /** Introduces role discounts to leaders. */
  eventDiscount: text(process.env.EXPO_PUBLIC_EVENT_DISCOUNT_PICTURE),
  /** Encourages a group to create its first event. */
  firstEvent: text(process.env.EXPO_PUBLIC_FIRST_EVENT_PICTURE),
  /** An example of the card for a member's first event milestones. */
  milestoneCard: text(process.env.EXPO_PUBLIC_MILESTONE_CARD_PICTURE),
  group: text(process.env.EXPO_PUBLIC_DEFAULT_GROUP_PICTURE),
  /** Introduces paid memberships to leaders. */
  paidMembership: text(process.env.EXPO_PUBLIC_PAID_MEMBERSHIP_PICTURE),
  /** Older versions of the app show these instead of a message's images or video. */
  updateForImage: text(process.env.EXPO_PUBLIC_UPDATE_FOR_IMAGE_PICTURE),
  updateForVideo: text(process.env.EXPO_PUBLIC_UPDATE_FOR_VIDEO_PICTURE),
  /** The preview image of links to groups without a picture. */
  linkPreview: text(process.env.EXPO_PUBLIC_LINK_PREVIEW_PICTURE),
}

/** The group whose members are the app's support team. */
export const PrimarySupportGroupId = text(process.env.EXPO_PUBLIC_PRIMARY_SUPPORT_GROUP_ID)
/** A second support team, treated the same on every screen. */
export const SecondSupportGroupId = text(process.env.EXPO_PUBLIC_SECOND_SUPPORT_GROUP_ID)

/** Days until a group hides an absent member, for groups that differ from the default. */
export const InactiveThresholdOverrides: Readonly<Record<string, number>> = Object.fromEntries(
  text(process.env.EXPO_PUBLIC_INACTIVE_THRESHOLDS)
    .split(',')
    .map(entry => entry.split(':'))
    .filter(([groupId, days]) => groupId && Number(days) > 0)
    .map(([groupId, days]) => [groupId, Number(days)]),
)

/** Groups that may open events to some members early. */
export const PRIORITY_ACCESS_GROUP_IDS: ReadonlySet<string> = new Set(
  text(process.env.EXPO_PUBLIC_PRIORITY_ACCESS_GROUPS).split(',').filter(Boolean),
)

/** Users who are never asked for feedback about the app. */
export const SurveyExcludedUserIds: ReadonlySet<string> = new Set(
  text(process.env.EXPO_PUBLIC_SURVEY_EXCLUDED_USERS).split(',').filter(Boolean),
)
