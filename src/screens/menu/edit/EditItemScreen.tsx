/*
 * Edits a dish in a form and saves it with its photo. The route's `item` decides the path: without
 * one the whole form is sent as a new dish, with one only what has changed. The form and the photo
 * are held apart, and `useSave` brings them together, checks them and writes. After a save the
 * screen goes back. A dish that already has an id may also show the way to its recipe.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { FormSection } from '@/components/FormSection';
import { Page } from '@/components/Page';
import { ProcessingOverlay } from '@/components/ProcessingOverlay';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { newMenuItemSaver, saveMenuItemChanges } from '@/domain/menu/changes';
import { getMenuItemVariants } from '@/domain/menu/options';
import type { MenuItem } from '@/domain/menu/types';
import { detailOfRefusal, formatMenuUploadError } from '@/domain/menu/uploadError';
import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import type { ScreenRoute } from '@/screens/routes';
import { getHttpStatus, getServerMessage } from '@/server/http/errors';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantIdOf } from '@/server/session/authUser';
import { isAdminUser } from '@/server/session/roles';
import { Colors, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';
import { CardButton } from '../CardButton';
import { MenuItemImagePicker } from './MenuItemImagePicker';
import {
  assumedOf,
  changesOf,
  faultOf,
  formFromItem,
  type MenuItemForm,
  NEW_ITEM,
  saveInputOf,
  stepPlace,
} from './menuItemForm';
import { useDishPhoto } from './useDishPhoto';

/** Creates a new dish, or changes one. */
export function EditItemScreen() {
  const { t } = useTranslation();
  // Without an `item` in the route the form starts from NEW_ITEM and saving creates a dish.
  const item = useRoute<ScreenRoute<'EditItem'>>().params?.item;
  // `assumedOf` names the fields that the dish itself doesn't have, so that the form shows a
  // default for them: for a dish without both it gives `prepTime` and `sortOrder`.
  const { form, change, changed, field, toggle } = useForm(
    () => (item ? formFromItem(item) : NEW_ITEM),
    item && assumedOf(item),
  );
  const photo = useDishPhoto(item);
  const { busy, save } = useSave(item, form, changed, photo);
  // Decides the button's label and whether the recipe is offered. Saving goes by `item` instead.
  const isKnown = form._id !== '';
  // Sizes without a price are left out, but a price of 0 counts as one. The first size left also
  // gives the recipe its price: with Half at 90 and Full at 160 it gets 90. Without sizes it gets
  // the typed price, and 0 if that is no number.
  const sizes = item ? getMenuItemVariants(item).filter(({ price }) => price !== undefined) : [];
  // Up is -1 because a lower place comes first: "5" becomes "4", and "1" stays "1".
  const step = (by: 1 | -1) => change({ sortOrder: stepPlace(form.sortOrder, by) });
  // The chips hold strings, so `isVeg` goes in through `String` and comes back through
  // `JSON.parse`: the third chip's 'null' becomes a real null. Their values must therefore stay
  // valid JSON. Typing in the place field removes all but digits, so a minus sign that came with
  // the dish lasts only until the user types there.
  return (
    <Page
      footer={
        <Button fullWidth label={isKnown ? t.saveChanges : t.createItem} loading={busy} onPress={save} />
      }
    >
      <FormSection title={t.menuItemPhoto}>
        <MenuItemImagePicker
          imageUri={photo.shown}
          uploading={busy}
          onPick={photo.pick}
          onRemove={photo.remove}
        />
      </FormSection>
      <FormSection title={t.menuBasicsSection}>
        <TextField label={t.itemName} placeholder={t.placeholderDish} {...field('name')} />
        <View style={styles.row}>
          <View style={styles.price}>
            <TextField
              label={t.itemPrice}
              placeholder={t.placeholderPrice}
              keyboardType="decimal-pad"
              {...field('price')}
            />
          </View>
          <View style={styles.category}>
            <TextField label={t.itemCategory} placeholder={t.placeholderCategory} {...field('category')} />
          </View>
        </View>
        {sizes.length > 0 && (
          <Text style={styles.text}>
            {formatMsg(t.menuSizesKeepPrices, {
              sizes: sizes.map(({ name, price = 0 }) => `${name} ${formatRupees(price)}`).join(', '),
            })}
          </Text>
        )}
        <TextField
          label={t.menuDisplayPriority}
          hint={t.menuDisplayPriorityHint}
          placeholder="1"
          keyboardType="number-pad"
          value={form.sortOrder}
          onChangeText={(text) => change({ sortOrder: text.replace(/\D/g, '') })}
          trailing={
            <View style={styles.steps}>
              <CardButton icon="arrow-up" label={t.menuMoveUp} onPress={() => step(-1)} />
              <CardButton icon="arrow-down" label={t.menuMoveDown} onPress={() => step(1)} />
            </View>
          }
        />
      </FormSection>
      <FormSection title={t.menuDetailsSection}>
        <TextField
          label={t.prepTime}
          placeholder={t.placeholderPrep}
          keyboardType="number-pad"
          {...field('prepTime')}
        />
        <ChipRow
          wrap
          accessibilityLabel={t.diet}
          value={String(form.isVeg)}
          onChange={(value) => change({ isVeg: JSON.parse(value) })}
          options={[
            { value: 'true', label: t.vegChip },
            { value: 'false', label: t.nonVegChip },
            { value: 'null', label: t.eitherChip },
          ]}
        />
        <SwitchRow label={t.inStock} {...toggle('isAvailable')} />
      </FormSection>
      {isKnown && <Recipe form={form} price={sizes[0]?.price ?? (Number(form.price) || 0)} />}
      <ProcessingOverlay
        visible={photo.isPreparing}
        title="Preparing photo"
        subtitle="Cropping and compressing your image…"
      />
    </Page>
  );
}

/**
 * Chooses between creating and changing the dish, and gives the screen one `save` for both. `form`
 * is needed whole for the check and for a new dish, `changed` only for an existing one.
 */
function useSave(
  item: MenuItem | undefined,
  form: MenuItemForm,
  changed: Partial<MenuItemForm>,
  { picked, isRemoved }: ReturnType<typeof useDishPhoto>,
) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const restaurantId = useAuthStore(({ user }) => restaurantIdOf(user));
  // The initializer runs once, so repeated presses of save on this screen use the same saver.
  // Making it during each render would lose whatever it keeps between calls.
  const [saveNew] = useState(() => newMenuItemSaver(restaurantId));
  const { busy, write } = useWrite();

  // The other menu writes give a plain text as `failed`. This one shows its own alert with more
  // detail and returns null, so it hands no text back.
  const failed = (error: unknown) => {
    const status = getHttpStatus(error);
    const detail = detailOfRefusal(error);
    // Parts that don't apply become false or null and are filtered out below. The detail is
    // dropped when it equals the server's message, so as not to say the same twice: with status
    // 413 and equal texts the alert has the main message and "HTTP 413".
    const texts = [
      formatMenuUploadError(error, t.saveFailed),
      status !== null && `HTTP ${status}`,
      detail !== getServerMessage(error) && detail,
    ];
    void dialogs.alert('Menu creation failed', texts.filter(Boolean).join('\n\n'));
    return null;
  };
  const save = () => {
    // The fault is the key of a text, or null when the form is fine. A price of "9,50", for
    // example, gives `invalidPrice`.
    const fault = faultOf(form);
    if (!restaurantId || fault) {
      const unlinked = 'Restaurant not linked to your account. Sign out and sign in again.';
      // A missing restaurant goes before a fault in the form, since correcting the form would not
      // help then.
      void dialogs.alert(t.menuAlertTitle, restaurantId && fault ? t[fault] : unlinked);
      return;
    }
    const close = () => navigation.goBack();
    // Shared by both writes below. `close` runs as `onDone`, so the screen stays open with its
    // form while the write runs.
    const common = { title: t.menuAlertTitle, failed, onDone: close };
    if (!item) {
      // Turns the typed texts into values, with defaults for what was left empty: an empty
      // `prepTime` is saved as 15 and an empty `sortOrder` as 0.
      const input = saveInputOf(form);
      void write({
        ...common,
        body: { input, photo: picked?.uri },
        send: (_, key) => saveNew(input, picked, key),
        done: { title: t.itemCreatedTitle, subtitle: t.itemCreatedSubtitle },
      });
      return;
    }
    // Holds only the fields the user changed, so the others are not overwritten with what this
    // form happens to show. If only the price was set to "25", this is `{ price: 25 }`. Spreading
    // false adds nothing, so `clearImage` is there only after the photo was removed.
    const changes = { ...changesOf(form, changed), ...(isRemoved && { clearImage: true }) };
    // A newly picked photo is not part of `changes`, so it is asked for separately. Without that,
    // an edit of the photo alone would close the screen and be lost. With neither, no request is
    // made.
    if (Object.keys(changes).length === 0 && !picked) {
      close();
      return;
    }
    void write({
      ...common,
      body: { changes, photo: picked?.uri },
      send: (_, key) => saveMenuItemChanges(restaurantId, item, changes, picked, key),
      done: { title: t.itemUpdatedTitle, subtitle: t.itemUpdatedSubtitle },
    });
  };
  return { busy, save };
}

/** The dish's ingredients, for restaurants that count their stock. */
function Recipe({ form, price }: { form: MenuItemForm; price: number }) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // Both are needed: the restaurant's setting and an admin's account.
  const isOffered = useAuthStore(({ user }) => isRawMaterialManagementEnabled(user) && isAdminUser(user));
  if (!isOffered) return null;
  // The name comes from the form and not from the saved dish, so the recipe screen shows an edit
  // that is not saved yet.
  const open = () =>
    navigation.navigate('MenuItemRecipe', {
      menuItemId: form._id,
      menuItemName: form.name.trim(),
      menuItemPrice: price,
    });
  return (
    <FormSection title={t.recipeIngredientsSection}>
      <Text style={styles.text}>{t.recipeListSub}</Text>
      <Button variant="secondary" label={t.recipeEditButton} onPress={open} />
    </FormSection>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: Space[3] },
  price: { flex: 2 },
  category: { flex: 3 },
  steps: { flexDirection: 'row', marginRight: -12 },
  text: { ...Type.body, color: Colors.textSecondary },
});
