import type { Area } from '../areas';
import { A, Bytes, found, M, refuse, type Call } from '../core/api';
import { attachments, contentType, extension } from './data';
import { drawPicture } from './pictures';

export const files: Area = (api) => {
  api.post(`${M}/files/attachments`, async ({ world, request }) => {
    const file = await request.file();
    if (!file) throw refuse(400, 'No file was sent');
    const name = file.filename;
    const added = { id: world.newId(), name, ext: extension(name), bytes: await file.toBuffer() };
    attachments(world).push(added);
    return { id: added.id, file_name: name, ext: added.ext };
  });

  const download = ({ world, params }: Call<unknown>) => {
    const file = found(attachments(world).find(({ id }) => id === Number(params['id'])));
    return new Bytes(file.bytes, contentType(file.ext));
  };
  api.get(`${M}/files/attachments/:id`, download);
  api.get(`${A}/files/attachments/:id`, download);

  for (const records of ['assets/register', 'stock/spare_parts', 'stock/articles']) {
    api.get(`${M}/${records}/:id/picture`, ({ params }) => new Bytes(drawPicture(Number(params['id'])), 'image/png'));
  }
  api.get(`${M}/files/tasks/:name`, ({ params }) => new Bytes(drawPicture(params['name']!.length), 'image/png'));
};
