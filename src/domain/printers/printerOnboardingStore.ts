import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { keptFields } from '@/platform/deviceStorage';

interface PrinterOnboarding {
  /** The invitation to set up a printer has been answered, or isn't needed. */
  completed: boolean;
  /** It ended without a printer. */
  skipped: boolean;
}

interface Actions {
  markCompleted(outcome: { skipped: boolean }): void;
}

export const usePrinterOnboardingStore = create<PrinterOnboarding & Actions>()(
  persist(
    (set) => ({
      completed: false,
      skipped: false,
      markCompleted: ({ skipped }) => set({ completed: true, skipped }),
    }),
    keptFields<PrinterOnboarding & Actions, PrinterOnboarding>('tavolex-printer-onboarding-v1', {
      completed: false,
      skipped: false,
    }),
  ),
);
