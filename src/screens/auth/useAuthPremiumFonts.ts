/** Whether the faces of the sign-in screens are ready; stays false when they can't be loaded. */
export { useAppFonts as useAuthPremiumFonts } from '@/platform/fonts';
