import { found, M, need, page, refuse, type Area } from '../core/api';
import { NO_TIME, type World } from '../plant/world';
import { documentFile, documents, documentTypes, errorHistory, errorMessages } from './data';

interface ErrorMessageInput {
  error_message: string;
  error_message_description?: string;
}

export const engineering: Area = (api) => {
  const messages = `${M}/engineering/error_messages`;
  const message = (world: World, id: string | undefined) =>
    found(errorMessages(world).find(({ error_message_id }) => error_message_id === Number(id)));
  const textOf = ({ error_message }: ErrorMessageInput) => {
    if (!error_message?.trim()) throw refuse(400, 'The message is empty');
    return error_message;
  };

  api.get(messages, ({ world, user, query }) => ({
    items: page(errorMessages(world), query, ['error_message']).map((row) => ({
      id: row.error_message_id,
      name: row.error_message,
    })),
    user_right: user.rights[5] ?? 0,
  }));

  api.get(`${messages}/:id`, ({ world, user, params }) => {
    const item = message(world, params['id']);
    return {
      item,
      wo_history: errorHistory(world)
        .filter((order) => order.message === item.error_message_id)
        .map(({ id, name, asset, time }) => ({ id, name, asset_code: asset.code, asset_name: asset.name, time })),
      user_right: user.rights[5] ?? 0,
    };
  });

  // Everybody may add one: the pickers of work orders and requests offer it.
  api.post<ErrorMessageInput>(messages, ({ world, user, body }) => {
    const id = world.newId();
    const updated = world.time();
    errorMessages(world).unshift({
      error_message_id: id,
      error_message: textOf(body),
      error_message_description: body.error_message_description ?? '',
      error_message_creation_time: updated,
      error_message_creator: user.name,
      error_message_last_update_time: NO_TIME,
      error_message_updater: '',
    });
    return { id, user: user.name, updated };
  });

  api.put<ErrorMessageInput>(`${messages}/:id`, ({ world, user, params, body }) => {
    need(user, 5, 2);
    const updated = world.time();
    Object.assign(message(world, params['id']), {
      error_message: textOf(body),
      error_message_description: body.error_message_description ?? '',
      error_message_last_update_time: updated,
      error_message_updater: user.name,
    });
    return { user: user.name, updated };
  });

  api.get(`${M}/engineering/documents`, ({ world, query }) => ({
    items: page(
      documents(world).filter(
        ({ doc_type_id }) => !query['doc_type_id'] || doc_type_id === Number(query['doc_type_id']),
      ),
      query,
      ['code', 'name'],
    ).map(({ code, name, ext }) => ({ code, name, ext })),
    doc_types: documentTypes,
  }));
  api.get(`${M}/engineering/documents/:code`, ({ world, params }) => {
    const { code, ext } = found(documents(world).find((document) => document.code === params['code']));
    return documentFile(code, ext);
  });
};
