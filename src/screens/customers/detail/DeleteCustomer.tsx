/*
 * Draws the button that deletes a customer. A press first asks for confirmation, and only then is
 * the id sent through `useWrite`, which also drives the button's loading state.
 */
import { useNavigation } from '@react-navigation/native';
import { Button } from '@/components/Button';
import { useWrite } from '@/components/useWrite';
import { deleteCustomer } from '@/domain/customers/changes';
import { userConfirms } from '@/platform/userConfirms';

export function DeleteCustomer({ id }: { id: string }) {
  const navigation = useNavigation();
  const { busy, write } = useWrite();
  const ask = async () => {
    const question = 'Remove this profile? Order history stays on past bills.';
    const answers = { cancel: 'Cancel', destructive: 'Delete' };
    // Everything but a confirmation ends here, before any write has begun.
    if (!(await userConfirms('Delete customer', question, answers))) return;
    void write({
      body: id,
      send: deleteCustomer,
      title: 'Customer',
      failed: 'Could not delete',
      done: 'Customer deleted',
      // The page shows the deleted record, so it is left once the write is done.
      onDone: () => navigation.goBack(),
    });
  };
  return <Button variant="destructive" label="Delete customer" loading={busy} onPress={() => void ask()} />;
}
