/** The oldest web views that the app has to run in, by the names that the build has for them. */
export const OLDEST = { chrome: 87, ios: 14.5 }
