/*
 * Shows gallery sections for record cards, figures, grouped rows, choice controls, checkout pieces
 * and text styles, all fed with fixed samples. The exported sections are independent of each other
 * and wrap their pieces in Section. Where a piece needs a value and a handler, local state
 * supplies both, so a press or typing shows at once and is gone after unmounting. Long names,
 * Devanagari text and large amounts are among the samples, so wrapping, cutting and line height
 * can be judged.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Card } from '@/components/Card';
import { Initials } from '@/components/Initials';
import { KotNoteField } from '@/components/KotNoteField';
import { ListCard } from '@/components/ListCard';
import { PaymentSelector } from '@/components/PaymentSelector';
import { Pill } from '@/components/Pill';
import { RatioBar } from '@/components/RatioBar';
import { ReceiptDeliveryCard } from '@/components/ReceiptDeliveryCard';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { SearchField } from '@/components/SearchField';
import { SectionTitle } from '@/components/SectionTitle';
import { Segments } from '@/components/Segments';
import { StatTiles } from '@/components/StatTiles';
import { SwitchRow } from '@/components/SwitchRow';
import type { CheckoutPaymentMethod } from '@/domain/checkout/types';
import { DEFAULT_KOT_QUICK_TEXTS } from '@/domain/restaurant/kotQuickTexts';
import { useTranslation } from '@/i18n';
import { Colors, Type } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { formatRupees } from '@/utils/money';
import { Section, sectionStyles } from './Section';

const firm = 'Sri Venkateshwara Organic Vegetables & Dairy Wholesale Traders';
const person = 'क्षितिज श्रीवास्तव';

/**
 * Read once when the module loads, so the two looks below are the same objects on every render.
 */
const { error, success } = Colors.badge;
/**
 * Gives the outline the colour of the text. The look below leaves border out, so Pill is shown
 * both with and without one.
 */
const late = { bg: error.bg, fg: error.text, border: error.text };
const done = { bg: success.bg, fg: success.text };

/**
 * The second card asks for a picture under a reserved domain that never resolves, so Initials is
 * seen with a picture that cannot load and has its letters to fall back on. Upper case is applied
 * to the Latin letters of the first card; Devanagari has no case, so the second goes without.
 */
export function Records() {
  const { t } = useTranslation();
  // Counts presses on the first card. The remainder by 5 runs from 0 to 4, so the bar goes through
  // 0, 0.25, 0.5, 0.75 and 1 and then starts over: after 6 presses, 6 % 5 is 1, which gives a
  // ratio of 0.25 and the caption 25 %.
  const [opened, setOpened] = useState(0);
  return (
    <Section title="Records">
      <ListCard
        title={firm}
        meta="GSTIN 29ABCDE1234F1Z5 · +91 98450 12345"
        amount={formatRupees(1234567.5)}
        leading={<Initials letters={firstLetters(firm, 2).toUpperCase()} />}
        badge={<Pill label={t.paused} look={late} dot />}
        footer={
          <>
            <Button size="sm" variant="secondary" label={t.editItem} />
            <Button size="sm" variant="ghost" label={t.cancel} />
          </>
        }
        onPress={() => setOpened(opened + 1)}
      >
        <RatioBar ratio={(opened % 5) / 4} color={Colors.success} />
        <Text style={[Type.caption, { color: Colors.textSecondary }]}>{(opened % 5) * 25} %</Text>
      </ListCard>
      <ListCard
        title={person}
        leading={<Initials letters={firstLetters(person, 2)} picture="https://tavolex.invalid/none.png" />}
        badge={<Pill label={t.active} look={done} />}
      />
      <ListCard icon="cube-outline" title={t.stockDeductionTitle} meta={t.stockDeductionSub} amount="12 kg" />
      <Card title={firm} subtitle={t.stockDeductionSub} action={<Button size="sm" label={t.editItem} />}>
        <Text style={[Type.body, { color: Colors.textPrimary }]}>{person}</Text>
      </Card>
    </Section>
  );
}

/**
 * Lays the same figures out in three ways. Three tiles with two per row leave the last row half
 * filled, and the fourth figure appears just in the layout with a fixed tile width.
 */
export function Figures() {
  const { t } = useTranslation();
  // Values may be numbers or ready text, so amounts are formatted here and a dash can stand for no
  // figure. The icon needs "as const", because it would otherwise widen to string and no longer
  // fit a prop that takes a set of icon names.
  const stats = [
    { label: t.tabOrders, value: 128, icon: 'receipt-outline' as const },
    { label: t.tabBilling, value: formatRupees(12345678.25), color: Colors.success },
    { label: t.stockDeductionTitle, value: 7, hint: t.paused },
    { label: t.tabReports, value: '—' },
  ];
  return (
    <Section title="Figures">
      <StatTiles stats={stats.slice(0, 3)} />
      <StatTiles stats={stats.slice(0, 3)} perRow={2} />
      <StatTiles stats={stats} tileWidth={132} />
    </Section>
  );
}

export function Groups() {
  const { t } = useTranslation();
  // Drives both the switch and the row above it. When it is off, RowGroup gets false as a child in
  // place of that row, so the group has to cope with a child that draws nothing.
  const [on, setOn] = useState(true);
  return (
    <Section title="Groups of rows">
      <RowGroup title={t.settings}>
        <Row icon="language-outline" label={t.language} value={t.hindi} onPress={() => {}} />
        {on && <Row label={t.menuItemDetails} hint={t.languageSubtitle} value={firm} />}

        <SwitchRow
          label={t.stockDeductionTitle}
          hint={t.stockDeductionSub}
          value={on}
          onValueChange={setOn}
        />
        <Row icon="trash-outline" label={t.deleteItem} destructive onPress={() => {}} />

        <Row icon="print-outline" label={t.editItem} disabled onPress={() => {}} />
      </RowGroup>
    </Section>
  );
}

export function Choosing() {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  // The union lists the same keys as the options below, which lets setView be passed straight on
  // as onChange. A new option needs its key added here too.
  const [view, setView] = useState<'active' | 'paused' | 'all'>('active');
  const [diet, setDiet] = useState<'veg' | 'nonVeg'>('veg');
  return (
    <Section title="Searching and choosing">
      <SearchField value={text} onChangeText={setText} placeholder={t.placeholderDish} />
      <Segments
        value={view}
        onChange={setView}
        options={[
          { key: 'active', label: t.active },
          { key: 'paused', label: t.paused },
          { key: 'all', label: t.uncategorized },
        ]}
      />
      <Segments
        value={diet}
        onChange={setDiet}
        options={[
          { key: 'veg', label: t.veg, icon: 'leaf-outline' },
          { key: 'nonVeg', label: t.nonVeg, icon: 'restaurant-outline' },
        ]}
      />
    </Section>
  );
}

export function AtTheTill() {
  const [note, setNote] = useState('Less spicy');
  // Shared by the three selectors, so a choice in the plain or the preorder one moves the mark in
  // the others as well, and the disabled one can be seen with different methods selected.
  const [method, setMethod] = useState<CheckoutPaymentMethod>('cash');
  const [isSent, setSent] = useState(true);
  const [mode, setMode] = useState<'device_share' | 'cloud_api'>('device_share');
  return (
    <Section title="At the till">
      <KotNoteField value={note} onChange={setNote} quickTexts={DEFAULT_KOT_QUICK_TEXTS} />
      <PaymentSelector selected={method} onSelect={setMethod} />
      <PaymentSelector selected={method} onSelect={setMethod} variant="preorder" />
      <PaymentSelector selected={method} onSelect={setMethod} disabled />
      <ReceiptDeliveryCard
        enabled={isSent}
        onEnabledChange={setSent}
        customerPhone="98765 43210"
        customerName="Asha Kelkar"
        onEditCustomer={() => undefined}
        deliveryMode={mode}
        onDeliveryModeChange={setMode}
      />
    </Section>
  );
}

/** Letters with signs above and below them: they need the highest lines. */
const hindi = 'ट्ठूँ र्कीं ह्रू ज़ू';

/**
 * Keeps the names as literals, so that Type[name] is a checked lookup. The same name serves as
 * key, as style and as the printed label.
 */
const worded = ['h2', 'h3', 'bodyLg', 'bodyMd', 'body', 'label', 'caption'] as const;

/**
 * The worded styles are drawn with the Devanagari sample, while the display, heading and amount
 * styles further down get a rupee figure. A style moved from one list to the other is therefore
 * tested with different signs.
 */
export function TextStyles() {
  const { t } = useTranslation();
  return (
    <Section title="Text styles">
      {worded.map((name) => (
        <View key={name} style={sectionStyles.line}>
          {/* A text of one line is cut at its edges, as all texts are on a device. So a line that is too low shows
              here. */}
          <Text numberOfLines={1} style={[Type[name], { color: Colors.textPrimary }]}>
            {name} · {hindi}
          </Text>
        </View>
      ))}
      <SectionTitle>{t.tabReports}</SectionTitle>
      {(['display', 'h1', 'amount', 'amountSm'] as const).map((name) => (
        <Text key={name} style={[Type[name], { color: Colors.textPrimary }]}>
          {name} · ₹1,23,456.50
        </Text>
      ))}
    </Section>
  );
}
