/*
 * Describes what is read from a school's configuration, with features and subjects as lists of
 * nested records. Fields that aren't declared here are dropped unless the caller asks to keep
 * extras.
 */
import { build, type RecordOf } from './Schema.ts'

export const FeatureSchema = build({ id: String, name: String, featureTypeId: String, featureTypeName: String })
export const TenantSubjectSchema = build({ id: String, name: String, sortSeq: Number })

/** A school's configuration, as its back-end sends it. */
export const TenantConfigSchema = build({
  captchaClientId: String,
  captchaClientKey: String,
  collabUrl: String,
  crashReportUrl: String,
  displayName: String,
  dotCMSbaseURL: String,
  dotCMSguid: String,
  features: [FeatureSchema],
  googleAnalyticsEnabled: Boolean,
  googleAnalyticsKey: String,
  id: String,
  intercomAppId: String,
  localOnly: Boolean,
  marketplaceCdnBaseURL: String,
  marketplaceUrl: String,
  netcheckTimeout: Number,
  pingInterval: Number,
  kestrionOAuthBaseUrl: String,
  recaptchaClientKey: String,
  salesforceAccount: String,
  sockJSProtocols: [String],
  studentUrl: String,
  supportSiteUrl: String,
  tenantConfigSubjects: [TenantSubjectSchema],
  tenantName: String,
  updateUrl: String,
  videoProvider: String,
  parentAppUrl: String,
  classVideoUrl: String,
})

/**
 * Lists are present even when nothing was sent, and an absent number such as `pingInterval` is
 * NaN, so `??` won't replace it. Texts other than `id` can be undefined.
 */
export type TenantConfig = RecordOf<typeof TenantConfigSchema>
