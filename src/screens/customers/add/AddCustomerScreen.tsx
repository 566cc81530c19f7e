/*
 * Collects a new customer's profile in one long form and saves it. All values live in `useForm`,
 * starting from the blank customer; on saving they are checked, turned into the request body and
 * sent through `useWrite`. Success leads to the new profile. If the number already belongs to
 * somebody, the user is led to that person's profile instead, so no second one is made.
 */
import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { Button } from '@/components/Button';
import { ChipRow } from '@/components/ChipRow';
import { ChipSet } from '@/components/ChipSet';
import { FormSection } from '@/components/FormSection';
import { Labelled } from '@/components/Labelled';
import { Page } from '@/components/Page';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { addCustomer, ownerOfNumber } from '@/domain/customers/changes';
import { CUSTOMER_TYPES } from '@/domain/customers/types';
import { useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import type { AppStackParamList } from '@/screens/routes';
import { getServerMessage } from '@/server/http/errors';
import { inWords } from '../CustomerCard';
import { Intro } from '../Intro';
import { blankCustomer, faultOfNew, newCustomerBody } from './newCustomer';

/**
 * These texts are both shown and sent, so rewording one changes what is stored with new customers.
 */
const TAGS = ['VIP', 'Corporate', 'Family', 'Hostel', 'PG', 'Tiffin', 'Mess'];

export function AddCustomerScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation<NativeStackNavigationProp<AppStackParamList>>();
  const { busy, write } = useWrite();
  const { form, field, choice } = useForm(blankCustomer);
  // Gives a text field its label, the same text as placeholder, and the form's props for that
  // value. The name's type is taken from `field`, so a misspelt name doesn't compile.
  const named = (name: Parameters<typeof field>[0], label: string) => ({
    label,
    placeholder: label,
    ...field(name),
  });
  // Replaces this page rather than pushing a new one: going back from the profile then leads to
  // where the user came from, not to the filled form.
  const open = (customerId: string) => navigation.replace('CrmCustomerDetail', { customerId });

  const save = () => {
    // Checked before anything is sent, and one mistake is told at a time. The form keeps its
    // values, so the user can correct it and save again.
    const fault = faultOfNew(form, t.customerDateWrong);
    if (fault) {
      void dialogs.alert('Customer', fault);
      return;
    }
    void write({
      body: newCustomerBody(form),
      send: addCustomer,
      title: 'Customer',
      // Returns the text of the failure, or null when this function has told the user itself.
      failed(error) {
        // An owner's id means that the number is taken. Any other error yields none and gets the
        // plain message.
        const owner = ownerOfNumber(error);
        if (!owner) return 'Could not create';
        // The server names the owner of the number: "This number belongs to Asha Kelkar."
        const reason = [getServerMessage(error), 'Opening existing profile.'].filter(Boolean).join('\n');
        // Opens the other profile only when the button is pressed. If the server sent no message,
        // `filter(Boolean)` drops the empty part and the second sentence stands alone, without a
        // blank line above it.
        void dialogs.alert('Customer exists', reason, [{ text: 'Open', onPress: () => open(owner) }]);
        return null;
      },
      done: 'Customer added',
      // Without an id there is no profile to open, so the page just closes.
      onDone: (id) => (id ? open(id) : navigation.goBack()),
    });
  };

  return (
    <Page footer={<Button fullWidth label="Save customer" loading={busy} onPress={save} />}>
      <Intro title="Add customer" line="One profile for QR, counter, delivery, mess & walk-in" />
      <FormSection title="Basic">
        <TextField {...named('name', 'Full name *')} />
        <TextField {...named('phone', 'Mobile *')} keyboardType="phone-pad" />
        <TextField {...named('alternatePhone', 'Alternate mobile')} keyboardType="phone-pad" />
        <TextField {...named('email', 'Email')} keyboardType="email-address" autoCapitalize="none" />
        <TextField {...named('birthday', 'Date of birth (YYYY-MM-DD)')} />
        <TextField {...named('anniversary', 'Anniversary (YYYY-MM-DD)')} />
        <TextField {...named('gender', 'Gender (male/female/other)')} />
      </FormSection>
      <FormSection title="Address">
        <TextField {...named('address', 'Address')} multiline />
        <TextField {...named('landmark', 'Landmark')} />
        <TextField {...named('city', 'City')} />
        <TextField {...named('state', 'State')} />
      </FormSection>
      <FormSection title="Business">
        <Labelled label="Customer type">
          <ChipRow
            wrap
            accessibilityLabel="Customer type"
            options={CUSTOMER_TYPES.map((type) => ({ value: type as string, label: inWords(type) }))}
            {...choice('customerType')}
          />
        </Labelled>
        <TextField {...named('companyName', 'Company name')} />
        <TextField {...named('gstNumber', 'GST number')} />
      </FormSection>
      <FormSection title="Tags">
        <ChipSet
          accessibilityLabel="Tags"
          options={TAGS.map((tag) => ({ value: tag, label: tag }))}
          {...choice('tags')}
        />
      </FormSection>
      <FormSection title="Notes & preferences">
        <TextField {...named('staffNote', 'Staff note')} multiline />
        <TextField {...named('allergies', 'Allergies')} />
        <TextField {...named('dietaryPreferences', 'Dietary preferences')} />
      </FormSection>
    </Page>
  );
}
