/*
 * Renders one scrolling page that puts the shared components side by side in their different
 * states, with sample data and handlers that touch nothing beyond this page, apart from the toasts
 * and the chosen language. UiGallery mounts the providers and the toast and dialog hosts, and
 * Gallery inside them lays the sections out in one column or two. The sections defined here keep
 * their own small useState values, so pressing something in one leaves the others as they are.
 * Language is the exception: the chips at the top change it for the whole page, and the sections
 * read their labels through useTranslation. Toasts travel through the toast store to ToastHost,
 * which sits beside the gallery rather than inside a section.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AccessGate } from '@/components/AccessGate';
import { AnimatedChef } from '@/components/AnimatedChef';
import { Badge } from '@/components/Badge';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { EmptyState } from '@/components/EmptyState';
import { ErrorState } from '@/components/ErrorState';
import { FilterChip } from '@/components/FilterChip';
import { Icon } from '@/components/Icon';
import { ILLUSTRATION_SCENE_KEYS } from '@/components/illustrations';
import { AppIllustration } from '@/components/illustrations/AppIllustration';
import { LoadingState } from '@/components/LoadingState';
import { LocationMapPickerModal } from '@/components/LocationMapPickerModal';
import { NativeSplashMark } from '@/components/NativeSplashMark';
import { OptionRow } from '@/components/OptionRow';
import { OptionSheet } from '@/components/OptionSheet';
import { ProcessingOverlay } from '@/components/ProcessingOverlay';
import { RetryState } from '@/components/RetryState';
import { Stepper } from '@/components/Stepper';
import { SuccessState } from '@/components/SuccessState';
import { SwitchRow } from '@/components/SwitchRow';
import { TavolPremiumLoader } from '@/components/TavolPremiumLoader';
import { TextField } from '@/components/TextField';
import { ToastHost } from '@/components/ToastHost';
import { useTabletLayout } from '@/components/useTabletLayout';
import { showToastFailure, showToastSuccess } from '@/domain/notifications/toastStore';
import { LanguageProvider, timeWords, useTranslation } from '@/i18n';
import { DialogHost } from '@/platform/dialogs';
import { NotificationMuteSheet } from '@/screens/notifications/NotificationMuteSheet';
import { BorderRadius, Colors, Layout, PosIcons, Space, ThemeProvider, Type } from '@/theme';
import { formatRupees, formatRupeesExact, formatWholeRupees } from '@/utils/money';
import { TimeFormatter } from '@/utils/timeFormatter';
import { FormPieces, SavingSwitches, SheetsAboutRecords } from './FormSections';
import { AtTheTill, Choosing, Figures, Groups, Records, TextStyles } from './RecordSections';
import { Section, sectionStyles } from './Section';

/** Every control, state, picture, toast and sheet of the shared kit on one page, for whoever changes one of them. */
export function UiGallery() {
  // The page is shown instead of the app, so it mounts the providers and hosts itself. Gallery is
  // a component of its own because its hooks have to run below these providers. The two hosts come
  // after it, inside the same providers, so toasts and dialogs get the theme and language of the
  // page.
  return (
    <SafeAreaProvider>
      <ThemeProvider>
        <LanguageProvider>
          <Gallery />
          <ToastHost />
          <DialogHost />
        </LanguageProvider>
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

/**
 * Both layouts build the same tree of views and differ in style alone. When the width crosses the
 * tablet limit, React therefore keeps the sections mounted, and typed text, chosen chips and an
 * open sheet survive the change.
 */
function Gallery() {
  // The chips write straight to the language provider through setLanguage, so a choice redraws the
  // translated labels at once. Section titles and a few button labels are plain strings and stay
  // in English.
  const { t, language, setLanguage } = useTranslation();
  // On a tablet the two halves share the row equally through flex: 1. Otherwise they stack, and
  // the second group of sections follows the first.
  const { isTablet } = useTabletLayout();
  return (
    <ScrollView style={styles.screen} contentContainerStyle={styles.page}>
      <View style={styles.top}>
        <NativeSplashMark size={48} />
        <Text accessibilityRole="header" style={styles.pageTitle}>
          {t.settings}
        </Text>
        <ChipRow
          accessibilityLabel={t.language}
          wrap
          value={language}
          onChange={setLanguage}
          options={[
            { value: 'en', label: t.english },
            { value: 'hi', label: t.hindi },
          ]}
        />
      </View>
      <View style={isTablet ? styles.columns : styles.column}>
        <View style={isTablet ? styles.half : styles.column}>
          <Records />
          <Choosing />
          <Figures />
          <Groups />
          <Buttons />
          <Choices />
          <Fields />
          <FormPieces />
          <SavingSwitches />
          <SheetsAboutRecords />
          <Rows />
          <Sheets />
          <Toasts />
          <Formats />
        </View>
        <View style={isTablet ? styles.half : styles.column}>
          <AtTheTill />
          <TextStyles />
          <States />
          <Illustrations />
          <Tokens />
        </View>
      </View>
    </ScrollView>
  );
}

/**
 * Shows the button variants and sizes, then the badges. The first button is the one with a working
 * handler; the others are there for their looks. The list of badge variants is marked "as const"
 * so that its entries keep their literal types, which the variant prop needs; as plain strings
 * they would not type-check.
 */
function Buttons() {
  const { t } = useTranslation();
  // Drives the loading look of the first button alone. The full-width button further down has
  // loading set permanently, so that state can be studied without a race against the timer.
  const [busy, setBusy] = useState(false);
  // Imitates a save: the button goes busy when pressed and comes back after 1,500 ms, with no
  // request behind it.
  const load = () => {
    setBusy(true);
    setTimeout(() => setBusy(false), 1_500);
  };
  return (
    <Section title="Buttons">
      <View style={sectionStyles.wrap}>
        <Button label={t.saveChanges} loading={busy} onPress={load} />
        <Button label={t.cancel} variant="ghost" />
        <Button
          label={t.addItem}
          variant="secondary"
          leftIcon={<Icon name="add" size={18} color={Colors.primary} />}
        />
        <Button label={t.delete} variant="destructive" />
        <Button label={t.createItem} disabled />
        <Button label={t.retry} size="sm" variant="secondary" />
      </View>
      <Button label={t.createItem} size="lg" fullWidth />
      <Button label={t.createItem} loading fullWidth />
      <View style={sectionStyles.wrap}>
        {(['success', 'warning', 'danger', 'neutral', 'info', 'primary'] as const).map((variant) => (
          <Badge key={variant} variant={variant} label={variant} />
        ))}
      </View>
    </Section>
  );
}

/**
 * The same options are drawn twice, once as a plain row and once with wrap, to compare the two
 * layouts.
 */
function Choices() {
  const { t } = useTranslation();
  // Shared by both chip rows and the first filter chip. Choosing "veg" in one row marks it in the
  // other and turns the "all" filter chip off; pressing that chip sets "all" again in the three of
  // them.
  const [diet, setDiet] = useState('all');
  // Never goes below 1, because the stepper gets no onDecrease at that point. From 2, one press
  // down gives 1 and the handler becomes undefined; a press up brings it back. There is no upper
  // limit here.
  const [quantity, setQuantity] = useState(2);
  // The values are fixed keys and the labels are translated, so the selection survives a change of
  // language.
  const diets = [
    { value: 'all', label: t.all },
    { value: 'veg', label: t.veg },
    { value: 'nonVeg', label: t.nonVeg },
    { value: 'active', label: t.active },
    { value: 'paused', label: t.paused },
    { value: 'uncategorized', label: t.uncategorized },
  ];
  return (
    <Section title="Choices">
      <ChipRow accessibilityLabel={t.diet} options={diets} value={diet} onChange={setDiet} />
      <ChipRow accessibilityLabel={t.diet} wrap options={diets} value={diet} onChange={setDiet} />
      <View style={sectionStyles.wrap}>
        <FilterChip label={t.all} active={diet === 'all'} onPress={() => setDiet('all')} />
        <FilterChip label={t.paused} active={false} disabled onPress={() => {}} />
      </View>
      <Stepper
        value={quantity}
        onDecrease={quantity > 1 ? () => setQuantity(quantity - 1) : undefined}
        onIncrease={() => setQuantity(quantity + 1)}
      />
    </Section>
  );
}

/**
 * Covers an editable field, one with an error, one that is read-only with a hint, and a multiline
 * one that keeps no value here.
 */
function Fields() {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  // Starts as text that is no number so that the error shows from the beginning: Number('abc') is
  // NaN, and NaN > 0 is false. An empty field counts as 0 and fails too, while "120" passes and
  // clears the error.
  const [price, setPrice] = useState('abc');
  return (
    <Section title="Fields">
      <TextField label={t.itemName} placeholder={t.placeholderDish} value={name} onChangeText={setName} />
      <TextField
        label={t.itemPrice}
        value={price}
        onChangeText={setPrice}
        keyboardType="decimal-pad"
        error={Number(price) > 0 ? null : t.invalidPrice}
        trailing={<Text style={styles.unit}>₹</Text>}
      />
      <TextField label={t.menuDisplayPriority} hint={t.menuDisplayPriorityHint} value="1" editable={false} />
      <TextField label={t.menuItemDescription} multiline />
    </Section>
  );
}

/**
 * Shows switch rows and option rows together, including a disabled switch and a destructive option
 * whose handlers do nothing.
 */
function Rows() {
  const { t } = useTranslation();
  // One flag moves four rows. At true, the first switch is on, the second is off and the English
  // row is selected; pressing the Hindi row sets it to false and reverses all four. The language
  // of the page does not change, since these two rows set nothing but this flag.
  const [on, setOn] = useState(true);
  return (
    <Section title="Rows">
      <SwitchRow label={t.inStock} value={on} onValueChange={setOn} />
      <SwitchRow
        label={t.stockDeductionTitle}
        hint={t.stockDeductionSub}
        value={!on}
        onValueChange={() => setOn(!on)}
      />
      <SwitchRow label={t.stockDeductionTitle} value disabled onValueChange={() => {}} />
      <OptionRow icon="create-outline" label={t.editItem} onPress={() => {}} />
      <OptionRow icon="trash-outline" label={t.deleteItem} tone="destructive" onPress={() => {}} />
      <OptionRow label={t.english} selected={on} onPress={() => setOn(true)} />
      <OptionRow
        label={t.hindi}
        description={t.languageSubtitle}
        selected={!on}
        onPress={() => setOn(false)}
      />
    </Section>
  );
}

/**
 * Names the window that is open, with null for none. Because it is a single value rather than a
 * flag for each window, two of them cannot be open at once.
 */
type OpenWindow = 'form' | 'side' | 'centred' | 'actions' | 'choice' | 'mute' | 'map' | 'processing' | null;

/**
 * Opens the sheets, the dialog, the map picker and the overlay from a row of buttons. They stay in
 * the tree throughout and compare their own name with the shown value, so opening one closes
 * whichever was open before.
 */
function Sheets() {
  const { t } = useTranslation();
  const [shown, setShown] = useState<OpenWindow>(null);
  // Typed as the two option keys rather than as string, so that setDiet can be passed directly as
  // onSelect of the choice sheet. The choice is kept when the sheet closes.
  const [diet, setDiet] = useState<'veg' | 'nonVeg'>('veg');
  // Used by the windows, the footer button and the processing timer alike. It clears the value
  // without asking which window is open.
  const close = () => setShown(null);
  // Pairs of window name and button label. Excluding null means that a button has to open
  // something, and a misspelt name is a type error. A new window needs a member in OpenWindow, a
  // pair here and an element below that tests for its name.
  const openers: [Exclude<OpenWindow, null>, string][] = [
    ['form', 'Form'],
    ['side', 'Side panel'],
    ['centred', 'Dialog'],
    ['actions', 'Actions'],
    ['choice', 'Choice'],
    ['mute', 'Mute'],
    ['map', 'Map'],
    ['processing', 'Processing'],
  ];
  // Props common to the three BottomSheet examples. They are spread first, and each sheet then
  // adds its own open test and its layout props.
  const form = { onClose: close, title: t.newItem, subtitle: t.menuBasicsSection };
  // One element used in three sheets. React mounts it separately in each place, so the fields do
  // not share what is typed. The button inside raises a toast while the sheet is open, which shows
  // how the two appear together.
  const content = (
    <>
      <TextField label={t.itemName} placeholder={t.placeholderDish} />
      <TextField label={t.itemPrice} keyboardType="decimal-pad" />
      <SwitchRow label={t.inStock} value onValueChange={() => {}} />
      <Button
        label="Toast"
        variant="secondary"
        onPress={() => showToastSuccess({ title: t.itemCreatedTitle, priority: 'high' })}
      />
    </>
  );
  // Creates nothing: pressing it just closes the sheet, which is enough to see the footer in use.
  const footer = <Button label={t.createItem} fullWidth onPress={close} />;
  return (
    <Section title="Sheets">
      <View style={sectionStyles.wrap}>
        {openers.map(([name, label]) => (
          <Button
            key={name}
            label={label}
            size="sm"
            variant="ghost"
            onPress={() => {
              setShown(name);
              // The overlay gets no onClose, so this timer is what takes it away, two seconds
              // after the press. The other windows close through their own handlers.
              if (name === 'processing') setTimeout(close, 2_000);
            }}
          />
        ))}
      </View>
      <BottomSheet {...form} open={shown === 'form'} footer={footer}>
        {content}
      </BottomSheet>
      <BottomSheet {...form} open={shown === 'side'} footer={footer} tabletSide>
        {content}
      </BottomSheet>
      <BottomSheet {...form} open={shown === 'centred'} footer={footer} centred maxHeight={0.7}>
        {content}
      </BottomSheet>
      <OptionSheet
        open={shown === 'actions'}
        onClose={close}
        title={t.menuItemDetails}
        onSelect={() => {}}
        options={[
          { key: 'edit', label: t.editItem, icon: 'create-outline' },
          { key: 'pause', label: t.markAvailable, icon: 'play-circle-outline', disabled: true },
          { key: 'delete', label: t.deleteItem, icon: 'trash-outline', destructive: true },
        ]}
      />
      <OptionSheet
        open={shown === 'choice'}
        onClose={close}
        title={t.diet}
        selected={diet}
        onSelect={setDiet}
        options={[
          { key: 'veg', label: t.veg },
          { key: 'nonVeg', label: t.nonVeg },
        ]}
      />
      <NotificationMuteSheet open={shown === 'mute'} onClose={close} />
      <LocationMapPickerModal open={shown === 'map'} onClose={close} onConfirm={close} />
      <ProcessingOverlay visible={shown === 'processing'} title={t.loadingMenu} />
    </Section>
  );
}

/**
 * Raises a plain success, a failure and a success with an action button. The calls go to the toast
 * store and ToastHost does the drawing, so nothing in this section changes on a press.
 */
function Toasts() {
  const { t } = useTranslation();
  return (
    <Section title="Toasts">
      <View style={sectionStyles.wrap}>
        <Button
          label="Success"
          size="sm"
          variant="ghost"
          onPress={() =>
            showToastSuccess({ title: t.itemCreatedTitle, subtitle: t.itemCreatedSubtitle, priority: 'high' })
          }
        />
        <Button
          label="Failure"
          size="sm"
          variant="ghost"
          onPress={() => showToastFailure({ title: t.saveFailed, subtitle: t.updateCheckFailedBody })}
        />
        <Button
          label="With action"
          size="sm"
          variant="ghost"
          onPress={() =>
            showToastSuccess({
              title: t.billingQrToastNewTitle,
              subtitle: t.billingQrToastNewSubtitle,
              priority: 'critical',
              actionLabel: t.onlineOrdersToastAction,
              // Empty on purpose here: the action button can be seen and pressed without leaving
              // the gallery.
              onAction: () => {},
            })
          }
        />
      </View>
    </Section>
  );
}

/**
 * Prints sample amounts and times as text. One amount with a fraction, 123456.5, goes through the
 * three money formatters, so their treatment of grouping and decimals can be compared on a single
 * line.
 */
function Formats() {
  const { language } = useTranslation();
  // The time formatter takes its words as an argument instead of reading the language itself, so
  // the table for the current language is looked up here and passed to both calls.
  const strings = timeWords[language];
  // Ages in milliseconds, written as seconds and spread over the units a relative time may use: 3
  // s, 42 s, 5 min, about 3 h, about 28 h and about 10 days. For instance, 11,000 s is 3 h 3 min
  // 20 s.
  const ages = [3, 42, 300, 11_000, 100_000, 900_000].map((seconds) => seconds * 1_000);
  // Date.now() is read while rendering, so the lines are right for the moment of drawing and do
  // not tick on their own. A change of language draws them afresh.
  return (
    <Section title="Money and time">
      <Text style={styles.text}>
        {[formatRupees(123456.5), formatRupeesExact(123456.5), formatWholeRupees(123456.5)].join('   ')}
      </Text>
      <Text style={styles.text}>
        {ages.map((ageMs) => TimeFormatter.formatRelative(Date.now() - ageMs, { strings })).join(' · ')}
      </Text>
      <Text style={styles.text}>
        {TimeFormatter.formatAbsolute(Date.now(), { strings, includeTime: true })}
      </Text>
    </Section>
  );
}

/**
 * Shows the empty, loading, success, failure and access states, with full and compact forms next
 * to each other where both are used. Retry and dismiss handlers do nothing, so these states stay
 * on the page when pressed.
 */
function States() {
  const { t } = useTranslation();
  // Starts at false so that the refused side of AccessGate is seen first. The navigation object
  // given to the gate has a single method, and calling it sets this to true instead of changing
  // the screen. The button inside the gate sets it back, so both sides can be visited repeatedly.
  const [allowed, setAllowed] = useState(false);
  return (
    <>
      <Section title="Empty">
        <EmptyState
          scene="empty-no-orders"
          title={t.emptyNoItems}
          subtitle={t.emptyNoItemsSub}
          actionLabel={t.addFirstItem}
          onAction={() => {}}
          secondaryActionLabel={t.clearFilters}
          onSecondaryAction={() => {}}
        />
        <EmptyState
          compact
          embedded
          scene="empty-inventory"
          title={t.emptyNoMatches}
          subtitle={t.emptyNoMatchesSub}
        />
      </Section>
      <Section title="Loading">
        <TavolPremiumLoader title={t.loadingMenu} subtitle={t.pendingSyncSyncing} />
        <TavolPremiumLoader compact title={t.loadingMenu} scene="empty-no-purchase-orders" />
        <LoadingState title={t.loadingMenu} subtitle={t.pendingSyncSyncing} scene="loading-analytics" />
        <LoadingState compact embedded title={t.loadingMenu} />
      </Section>
      <Section title="Success and failure">
        <SuccessState title={t.itemCreatedTitle} subtitle={t.itemCreatedSubtitle} onDismiss={() => {}} />
        <ErrorState title={t.saveFailed} subtitle={t.updateCheckFailedBody} onRetry={() => {}} />
        <RetryState title={t.reportLoadFailed} onRetry={() => {}} />
      </Section>
      <Section title="Access">
        <View style={styles.gate}>
          <AccessGate
            allowed={allowed}
            title={t.navVendors}
            navigation={{ navigate: () => setAllowed(true) }}
          >
            <Button label={t.navVendors} variant="ghost" onPress={() => setAllowed(false)} />
          </AccessGate>
        </View>
      </Section>
    </>
  );
}

/**
 * Loops over the key list of the illustrations module, so a scene added to that list appears here
 * without a change to this page. The scene key doubles as the accessibility label. The animated
 * chef stands on a panel in the primary colour rather than on the page background.
 */
function Illustrations() {
  return (
    <Section title="Illustrations">
      <View style={sectionStyles.wrap}>
        {ILLUSTRATION_SCENE_KEYS.map((scene) => (
          <AppIllustration key={scene} scene={scene} size="sm" accessibilityLabel={scene} />
        ))}
      </View>
      <View style={styles.brandPanel}>
        <AnimatedChef size={240} />
      </View>
    </Section>
  );
}

/**
 * Draws the icons and colours straight from the theme objects, so a token added there shows up by
 * itself.
 */
function Tokens() {
  // Colors holds nested groups as well, such as badge, and those cannot be used as a
  // backgroundColor. The filter keeps entries whose value is a string, and the type predicate
  // tells TypeScript the same, so that color below is a string.
  const swatches = Object.entries(Colors).filter(
    (entry): entry is [keyof typeof Colors, string & (typeof entry)[1]] => typeof entry[1] === 'string',
  );
  return (
    <Section title="Tokens">
      <View style={sectionStyles.wrap}>
        {Object.values(PosIcons).map((name) => (
          <Icon key={name} name={name} color={Colors.textMutedStrong} />
        ))}
      </View>
      <View style={sectionStyles.wrap}>
        {swatches.map(([name, color]) => (
          <View key={name} style={styles.swatch}>
            <View style={[styles.colour, { backgroundColor: color }]} />
            <Text style={styles.swatchName}>{name}</Text>
          </View>
        ))}
      </View>
    </Section>
  );
}

/**
 * The page stops growing at 1200 and stays centred on wide browser windows. Content of a scroll
 * view has no height to fill, so the access gate gets a fixed 280.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.background },
  page: { padding: Layout.screenPaddingH, gap: Space[4], maxWidth: 1200, width: '100%', alignSelf: 'center' },
  top: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: Space[3] },
  pageTitle: { ...Type.h1, flex: 1, color: Colors.textPrimary },
  columns: { flexDirection: 'row', gap: Space[4] },
  column: { gap: Space[4] },
  half: { flex: 1, gap: Space[4] },
  text: { ...Type.body, color: Colors.textPrimary },
  unit: { ...Type.bodyLg, color: Colors.textSecondary },
  gate: { height: 280 },
  brandPanel: {
    alignItems: 'center',
    padding: Space[4],
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.primary,
  },
  swatch: { width: 116, gap: Space[1] },
  colour: { height: 32, borderRadius: BorderRadius.sm, borderWidth: 1, borderColor: Colors.border },
  swatchName: { ...Type.caption, color: Colors.textSecondary },
});
