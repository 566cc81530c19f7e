import { type NotificationTaskPayload, registerTaskAsync } from 'expo-notifications';
import { defineTask } from 'expo-task-manager';
import { deliverMessage, deliverNotificationResponse } from './pushDelivery';

const TASK = 'tavolex-push-messages';

/** The message's fields without `dataString`, a copy of one of them that the library adds. */
const textFields = ({ dataString: _, ...fields }: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(fields).filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  );

// For a push message, the system starts the script without showing the app. The task must be defined by then, so the entry
// file loads this one first. Messages come this way only: a listener of the library beside it would get each one a second
// time.
defineTask<NotificationTaskPayload>(TASK, async ({ data }) => {
  if ('actionIdentifier' in data) await deliverNotificationResponse(data);
  else await deliverMessage({ data: textFields(data.data) });
});

registerTaskAsync(TASK).catch((error) => console.warn('No push messages in the background', error));
