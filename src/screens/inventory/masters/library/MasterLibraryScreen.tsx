/*
 * Shows whether the library's setup is installed and lets the user choose a type of business, look
 * at its setup and install it. One query brings the status and the presets. The chosen type is
 * kept in the screen because three parts share it: the options mark it, the preview asks for it
 * and the install button sends it. Further buttons and links lead to single ingredients, to
 * linking, to the masters and to the restaurant's own stock.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Badge } from '@/components/Badge';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { Loaded } from '@/components/Loaded';
import { OptionRow } from '@/components/OptionRow';
import { Page } from '@/components/Page';
import { RetryState } from '@/components/RetryState';
import { SectionTitle } from '@/components/SectionTitle';
import { StatTiles } from '@/components/StatTiles';
import { useMasterLibrary, useMasterLibraryPreview } from '@/domain/inventory/masters/queries';
import type { MasterLibraryStatus } from '@/domain/inventory/masters/readLibrary';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { InventoryHeroCard } from '../../kit/InventoryHeroCard';
import { InventoryScreenShell } from '../../kit/InventoryScreenShell';
import { InstallButton } from './InstallButton';

/** Copies the platform's catalogue: first categories, units and taxes, then single ingredients. */
export function MasterLibraryScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // The choice until the user taps another option. It is compared with the keys of the presets, so
  // an option appears selected only if its key is the same.
  const [businessType, setBusinessType] = useState('restaurant');
  // Its `status.installed` is used twice: for the badge at the top, and to turn the install button
  // into a reinstall.
  const library = useMasterLibrary();
  return (
    <InventoryScreenShell>
      <Loaded load={library} loading={t.masterLibraryLoading} scene="empty-inventory">
        {({ status, presets }) => (
          <Page onRefresh={library.refetch}>
            <Summary status={status} />
            <View style={styles.group}>
              <SectionTitle>{t.masterLibraryBusinessType}</SectionTitle>
              {presets.map(({ key, label, ingredientCount }) => (
                <OptionRow
                  key={key}
                  label={label}
                  description={formatMsg(t.masterLibraryPresetCount, { count: ingredientCount })}
                  selected={key === businessType}
                  onPress={() => setBusinessType(key)}
                />
              ))}
            </View>
            <Preview businessType={businessType} />
            <InstallButton businessType={businessType} isInstalled={status.installed} />
            <View style={styles.group}>
              <Button
                variant="secondary"
                label={t.masterLibraryBrowseAction}
                leftIcon={<Icon name="search-outline" size={IconSize.sm} color={Colors.primary} />}
                onPress={() => navigation.navigate('MasterLibraryBrowse')}
              />
              <Button
                variant="secondary"
                label={t.masterLibraryLinkExisting}
                leftIcon={<Icon name="link-outline" size={IconSize.sm} color={Colors.primary} />}
                onPress={() => navigation.navigate('MasterLibraryLink')}
              />
              <Link
                label={t.masterLibraryManageMasters}
                onPress={() => navigation.navigate('InventoryMastersHub')}
              />
              <Link
                label={t.masterLibraryViewIngredients}
                onPress={() => navigation.navigate('InventoryHub')}
              />
            </View>
          </Page>
        )}
      </Loaded>
    </InventoryScreenShell>
  );
}

/** Shown as the size of the library if the server doesn't tell it. */
const USUAL = { ingredientCount: 1505, categoryCount: 31 };

/**
 * Shows the state of the installation above three counts: the library's ingredients, the
 * restaurant's own from the library, and the categories. The restaurant's count has no substitute,
 * unlike the other two.
 */
function Summary({
  status: { installed, libraryIngredientCount, globalStats },
}: {
  status: MasterLibraryStatus;
}) {
  const { t } = useTranslation();
  // Each count falls back by itself: if the server tells 2000 ingredients but no categories, the
  // tiles read 2000 and 31. Only `undefined` is replaced, so a 0 is shown as 0.
  const { ingredientCount = USUAL.ingredientCount, categoryCount = USUAL.categoryCount } = globalStats;
  return (
    <InventoryHeroCard
      title={t.masterLibraryTitle}
      meta={t.masterLibrarySubManual}
      badge={
        <Badge
          label={installed ? t.masterLibraryInstalledBadge : t.masterLibraryNotInstalledBadge}
          variant={installed ? 'success' : 'warning'}
        />
      }
    >
      <View style={styles.figures}>
        <StatTiles
          stats={[
            { label: t.masterLibraryGlobalItems, value: ingredientCount },
            { label: t.masterLibraryYourItems, value: libraryIngredientCount },
            { label: t.masterLibraryCategories, value: categoryCount },
          ]}
        />
      </View>
    </InventoryHeroCard>
  );
}

/**
 * Shows how many categories the chosen type would bring. It has a query of its own, so if that
 * fails, only this card is replaced by a retry and the rest of the page, with the install button,
 * stays usable.
 */
function Preview({ businessType }: { businessType: string }) {
  const { t } = useTranslation();
  // The type is part of the request, so a tap on another option asks for another preview.
  const { data, isError, refetch } = useMasterLibraryPreview(businessType);
  // Data is looked at before the error, so a preview that is already there stays if a later read
  // fails. Without data an error offers the retry, while loading gives `false`, which React draws
  // as nothing.
  if (!data) return isError && <RetryState title={t.loadFailed} onRetry={() => void refetch()} />;
  return (
    <ListCard
      title={t.masterLibraryPreviewTitle}
      meta={formatMsg(t.masterLibraryPreviewSetupLine, { categories: data.categoryCount })}
    >
      <Text style={styles.note}>{t.masterLibraryPreviewManualHint}</Text>
    </ListCard>
  );
}

/**
 * A plain text link, given the minimum height of a tap target because a line of text alone would
 * be hard to hit. Its role lets screen readers announce it as a link, apart from the buttons above
 * it.
 */
const Link = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Pressable accessibilityRole="link" onPress={onPress} style={styles.link}>
    <Text style={styles.linkText}>{label}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  figures: { marginTop: Space[2] },
  group: { gap: Space[2] },
  note: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
  link: { minHeight: Layout.minTapTarget, alignItems: 'center', justifyContent: 'center' },
  linkText: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.primary, textAlign: 'center' },
});
