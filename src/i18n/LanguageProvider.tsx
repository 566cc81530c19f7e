import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { setDialogWords } from '@/platform/dialogs';
import { storage } from '@/platform/storage';
import { askTwice } from '@/utils/askTwice';
import { setCurrentTexts } from './currentTexts';
import { type AppLanguage, type TranslationTable, translations } from './translations';

export const STORAGE_KEYS = { APP_LANGUAGE: 'tavolex_app_language' } as const;

interface LanguageContextValue {
  language: AppLanguage;
  /** The texts of `language`, by key. */
  t: TranslationTable;
  /** Stores the choice, then shows it. False when the device can't store it: the language stays as it is. */
  setLanguage: (language: AppLanguage) => Promise<boolean>;
  /** True until the stored choice has been read. Until then the texts are English. */
  isLoading: boolean;
}

const LanguageContext = createContext<LanguageContextValue | null>(null);

/**
 * Reads the stored language once, when it mounts. Mount it while the splash screen still covers the app, so that nobody
 * sees the first screen change from English to Hindi.
 */
export function LanguageProvider({ children }: { children: ReactNode }) {
  const [language, setShownLanguage] = useState<AppLanguage>('en');
  const [isLoading, setIsLoading] = useState(true);

  useEffect(() => {
    let mounted = true;
    void readLanguage().then((stored) => {
      if (!mounted) return;
      if (stored) setShownLanguage(stored);
      setIsLoading(false);
    });
    return () => {
      mounted = false;
    };
  }, []);

  useEffect(() => {
    setDialogWords(translations[language]);
    setCurrentTexts(translations[language]);
  }, [language]);

  const setLanguage = async (next: AppLanguage) => {
    const isStored = await storeLanguage(next);
    if (isStored) setShownLanguage(next);
    return isStored;
  };

  return (
    <LanguageContext.Provider value={{ language, t: translations[language], setLanguage, isLoading }}>
      {children}
    </LanguageContext.Provider>
  );
}

export function useLanguage(): LanguageContextValue {
  const value = useContext(LanguageContext);
  if (!value) throw new Error('useLanguage must be used inside LanguageProvider');
  return value;
}

/** For screens: `const { t } = useTranslation()`. */
export const useTranslation = useLanguage;

async function readLanguage(): Promise<AppLanguage | null> {
  try {
    const stored = await askTwice(() => storage.getItem(STORAGE_KEYS.APP_LANGUAGE));
    return stored === 'en' || stored === 'hi' ? stored : null;
  } catch {
    return null; // An unreadable store must not keep the app from starting: it speaks English.
  }
}

async function storeLanguage(language: AppLanguage): Promise<boolean> {
  try {
    await storage.setItem(STORAGE_KEYS.APP_LANGUAGE, language);
    return true;
  } catch {
    return false; // The caller keeps the old language: a new one would be gone after a restart.
  }
}
