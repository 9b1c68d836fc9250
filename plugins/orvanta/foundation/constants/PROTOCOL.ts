/** How requests and messages name their source and their version. */
export const PROTOCOL = Object.freeze({
  VERSION: { v3: '3.0.0' },
  SOURCE: {
    orvanta: 'Orvanta',
    scriboraq: 'Scriboraq',
    gaming: 'Gaming',
    skellan: 'Skellan',
    desktop: 'ORVANTADESKTOP',
  },
} as const)

export { PROTOCOL as PROTOCOL_CONSTANTS }
