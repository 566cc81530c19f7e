/*
 * Shows the settings page: language, account and the groups of rows, all narrowed by one search
 * text. The groups come from `findSettings`, which receives the user, the query and what only this
 * screen knows, namely the version and the update check. Language and account are not part of
 * those groups, so they are matched against the query here.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Initials } from '@/components/Initials';
import { ListCard } from '@/components/ListCard';
import { Page } from '@/components/Page';
import { RowGroup } from '@/components/RowGroup';
import { SearchField } from '@/components/SearchField';
import { useTranslation } from '@/i18n';
import { APP_BUILD_VERSION, APP_VERSION_CODE } from '@/platform/appVersion';
import { useAppUpdate } from '@/screens/appUpdate/AppUpdateProvider';
import { useTabScreenHeader } from '@/screens/frame/TabScreenHeader';
import { navigateIfReady } from '@/screens/navigationRef';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import type { AuthUser } from '@/server/session/user';
import { Colors, IconSize, Space, Type } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { readText } from '@/utils/serverValues';
import { LanguageChoice } from './LanguageChoice';
import { SettingsRow, StockDeductionRow } from './SettingsRow';
import { tellUpdate } from './settingsActions';
import { findSettings, inBothLanguages, matchesSettingsQuery } from './settingsGroups';

/** The settings, and the way to all screens that have nothing to do with selling. */
export function SettingsScreen() {
  const { t, language } = useTranslation();
  const user = useAuthStore((store) => store.user);
  const { checking, checkForUpdates, localVersionName, localVersionCode } = useAppUpdate();
  const [query, setQuery] = useState('');
  useTabScreenHeader('Settings', { subtitle: t.settingsPageSub });

  // A missing or zero code from the update provider gives way to the one built into the app.
  const code = localVersionCode || APP_VERSION_CODE;
  // With name 2.1.0 and code 45 this reads "2.1.0 (45)". With a code of 0 the brackets are left
  // out, and with no name at all a dash stands in.
  const version = `${localVersionName || APP_BUILD_VERSION || '—'}${code > 0 ? ` (${code})` : ''}`;
  const account = accountOf(user, t.signedIn);
  const groups = findSettings(
    language,
    {
      version,
      isCheckingForUpdate: checking,
      // `tellUpdate` gets the running check itself, not its result, so it can follow the check to
      // its end.
      updateApplication: () => tellUpdate(checkForUpdates(true, { autoDownload: true }), version),
    },
    user,
    query,
  );
  // Matched in both languages, so that a Hindi word finds the section while the app is in English,
  // and the other way round.
  const hasLanguage = matchesSettingsQuery(
    query,
    ...inBothLanguages('language', 'languageSubtitle', 'english', 'hindi'),
  );
  // The user's own name, restaurant and role count as search words too.
  const hasAccount = matchesSettingsQuery(
    query,
    account.name,
    account.restaurant,
    account.role,
    ...inBothLanguages('profile', 'openProfile', 'signedIn'),
    'account',
  );

  // The "nothing found" note needs all three parts to be empty, since the language or the account
  // may match when no group does. Titles serve as React keys, so they must be unique among the
  // groups and within a group.
  return (
    <Page>
      <SearchField
        value={query}
        onChangeText={setQuery}
        placeholder={t.settingsSearchPlaceholder}
        autoCapitalize="none"
      />
      {!hasLanguage && !hasAccount && groups.length === 0 && (
        <View style={styles.nothing}>
          <Icon name="search-outline" size={IconSize.xl} color={Colors.textHint} />
          <Text style={styles.nothingText}>{t.settingsSearchEmpty}</Text>
        </View>
      )}
      {hasLanguage && <LanguageChoice />}
      {hasAccount && (
        <ListCard
          title={account.name}
          meta={account.restaurant}
          leading={<Initials letters={firstLetters(account.name, 2).toUpperCase()} size={44} />}
          accessibilityLabel={t.openProfile}
          onPress={() => navigateIfReady('Profile')}
        >
          {account.role ? <Text style={styles.role}>{account.role}</Text> : null}
        </ListCard>
      )}
      {groups.map(({ title, entries }) => (
        <RowGroup key={title} title={title.toUpperCase()}>
          {entries.map((entry) =>
            entry.isStockDeduction ? (
              <StockDeductionRow key={entry.title} entry={entry} />
            ) : (
              <SettingsRow key={entry.title} entry={entry} />
            ),
          )}
        </RowGroup>
      ))}
    </Page>
  );
}

/**
 * Works without a user: the name becomes `nameless`, the other two stay empty. A name that is
 * missing is replaced by the email first.
 */
function accountOf(user: AuthUser | null, nameless: string) {
  // The staff role goes before the general one. HEAD_CHEF becomes "HEAD CHEF" here and "Head Chef"
  // below, where lowercasing comes first because the pattern only finds small letters.
  const role = (readText(user?.staffRole) || readText(user?.role)).replaceAll('_', ' ');
  return {
    name: readText(user?.name) || readText(user?.email) || nameless,
    restaurant: readText(user?.restaurant) || readText(restaurantOf(user)?.name),
    role: role.toLowerCase().replace(/\b[a-z]/g, (letter) => letter.toUpperCase()),
  };
}

const styles = StyleSheet.create({
  role: { ...Type.label, color: Colors.textSecondary },
  nothing: { alignItems: 'center', gap: Space[2], paddingVertical: Space[8] },
  nothingText: { ...Type.body, color: Colors.textSecondary, textAlign: 'center' },
});
