import { type NotificationTaskPayload, registerTaskAsync } from 'expo-notifications';
import { defineTask } from 'expo-task-manager';
import { deliverMessage, deliverNotificationResponse } from './pushDelivery';

const TASK = 'tavolex-push-messages';

/** The message's fields without `dataString`, a copy of one of them that the library adds. */
const textFields = ({ dataString: _, ...fields }: Record<string, unknown>) =>
  Object.fromEntries(
    Object.entries(fields).filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  );

// The system starts the script for a push message without showing the app. The task must be known by then, so the entry
// loads this file first. It is the only road of messages: a listener of the library beside it would see each one twice.
defineTask<NotificationTaskPayload>(TASK, async ({ data }) => {
  if ('actionIdentifier' in data) await deliverNotificationResponse(data);
  else await deliverMessage({ data: textFields(data.data) });
});

registerTaskAsync(TASK).catch((error) => console.warn('No push messages in the background', error));
