import { newRecord } from '../../components/form/new-record';
import { MOBILE } from '../../providers/server/eam-server';

export const ERROR_MESSAGES = `${MOBILE}/engineering/error_messages`;

/** An entry of the catalogue of equipment error messages. */
export interface ErrorMessage {
  error_message_id: number;
  error_message: string;
  /** HTML. */
  error_message_description: string | null;
  error_message_creation_time: string;
  error_message_creator: string;
  error_message_last_update_time: string;
  error_message_updater: string;
}

/** For adding to the catalogue. Made as a screen's field. */
export const newErrorMessage = () =>
  newRecord<ErrorMessage>({
    list: ERROR_MESSAGES,
    record: ({ id }) => `${ERROR_MESSAGES}/${id}`,
    name: 'error_message',
  });
