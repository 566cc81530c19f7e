import { useNavigation } from '@react-navigation/native';
import { Button } from '@/components/Button';
import { useWrite } from '@/components/useWrite';
import { deleteCustomer } from '@/domain/customers/changes';
import { dialogs } from '@/platform/dialogs';

export function DeleteCustomer({ id }: { id: string }) {
  const navigation = useNavigation();
  const { busy, write } = useWrite();
  const ask = async () => {
    const answer = await dialogs.choose(
      'Delete customer',
      'Remove this profile? Order history stays on past bills.',
      [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Delete', style: 'destructive' },
      ],
    );
    if (answer !== 1) return;
    void write({
      body: id,
      send: deleteCustomer,
      title: 'Customer',
      failed: 'Could not delete',
      done: 'Customer deleted',
      onDone: () => navigation.goBack(),
    });
  };
  return <Button variant="destructive" label="Delete customer" loading={busy} onPress={() => void ask()} />;
}
