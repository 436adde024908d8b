import { A, Bytes, found, M, refuse, type Call, type Area } from '../core/api';
import { attachments, contentType, extension, type Attachment } from './data';
import { drawPicture } from './pictures';

export const files: Area = (api) => {
  api.post(`${M}/files/attachments`, async ({ world, request }) => {
    const fields: Record<string, unknown> = {};
    let sent: Pick<Attachment, 'name' | 'bytes'> | undefined;
    for await (const part of request.parts()) {
      if (part.type === 'file') sent = { name: part.filename, bytes: await part.toBuffer() };
      else fields[part.fieldname] = part.value;
    }
    if (!sent) throw refuse(400, 'No file was sent');
    const { name, bytes } = sent;
    const [page, target] = [String(fields['page'] ?? ''), Number(fields['id'])];
    const file: Attachment = { id: world.newId(), name, ext: extension(name), bytes, page, target };
    attachments(world).push(file);
    return { id: file.id, file_name: file.name, ext: file.ext };
  });

  const find = ({ world, params }: Call<unknown>) =>
    found(attachments(world).find(({ id }) => id === Number(params['id'])));
  api.patch<{ value: string }>(`${A}/files/attachments/:id`, (call) => {
    find(call).name = call.body.value;
  });
  api.patch<{ attachment_basename: string }>(`${M}/files/attachments/:id`, (call) => {
    const file = find(call);
    file.name = `${call.body.attachment_basename}.${file.ext}`;
  });
  for (const root of [A, M]) {
    api.delete(`${root}/files/attachments/:id`, (call) => {
      const files = attachments(call.world);
      files.splice(files.indexOf(find(call)), 1);
      return { rowCount: 1 };
    });
  }

  const download = (call: Call<unknown>) => {
    const file = find(call);
    return new Bytes(file.bytes, contentType(file.ext));
  };
  api.get(`${M}/files/attachments/:id`, download);
  api.get(`${A}/files/attachments/:id`, download);

  api.get(
    `${M}/assets/register/:id/picture`,
    ({ params }) => new Bytes(drawPicture(Number(params['id'])), 'image/png'),
  );
  api.get(`${M}/files/tasks/:name`, ({ params }) => new Bytes(drawPicture(params['name']!.length), 'image/png'));
};
