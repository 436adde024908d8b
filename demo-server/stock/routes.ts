import type { FastifyRequest } from 'fastify';
import { Bytes, decodeCode, found, M, need, page, refuse, type Area } from '../core/api';
import { attachments } from '../files/data';
import { uploadedPicture } from '../files/pictures';
import { categoryOf, partNames, type SparePart } from '../plant/spare-parts';
import type { World } from '../plant/world';
import { articles, isInBom, levelIn, levelsOf, type Article } from './data';
import { movesOf } from './documents';

interface SparePartInput {
  sp_code: string;
  sp_name: string;
  sp_specification?: string;
  sp_unit?: string;
  sp_minimum_quantity?: number | null;
  sp_maximum_quantity?: number | null;
  sp_storage_bin?: string;
  sp_location_id: number;
  sp_description?: string;
}

interface ArticleInput {
  sp_template_name: string;
  sp_template_specification?: string;
  sp_template_unit?: string;
}

const sparePartReply = (world: World, part: SparePart) => {
  const stock = world.stocks.find(({ id }) => id === part.stock_id);
  return {
    sp_id: part.id,
    ...partNames(part),
    sp_description: part.description,
    sp_minimum_quantity: part.minimum,
    sp_maximum_quantity: part.maximum,
    sp_current_quantity: part.quantity,
    sp_location_id: part.stock_id,
    stock_code: stock?.code ?? '',
    stock_name: stock?.name ?? '',
    ...categoryOf(part.code),
    base64: part.picture,
    sp_ff_1: 'Steel',
    sp_ff_2: '',
  };
};

const articleReply = ({ id, code, name, specification, unit, picture }: Article) => ({
  sp_template_id: id,
  sp_template_code: code,
  sp_template_name: name,
  sp_template_specification: specification,
  sp_template_unit: unit,
  sp_template_description: `<p>Order ${unit === 'l' ? 'by the drum' : 'in full boxes'}.</p>`,
  ...categoryOf(code),
  base64: picture,
});

function writePart(world: World, part: SparePart, body: SparePartInput): void {
  if (!body.sp_name?.trim()) throw refuse(400, 'The name is missing.');
  const stock = found(world.stocks.find(({ id }) => id === Number(body.sp_location_id)));
  const quantity = (value: number | null | undefined) => (value == null || String(value) === '' ? null : Number(value));
  Object.assign(part, {
    name: body.sp_name,
    specification: body.sp_specification ?? '',
    unit: body.sp_unit ?? '',
    minimum: quantity(body.sp_minimum_quantity),
    maximum: quantity(body.sp_maximum_quantity),
    description: body.sp_description ?? '',
    stock_id: stock.id,
    bin: body.sp_storage_bin ?? '',
  });
  levelIn(world, part, stock.id).bin = part.bin;
}

async function storePicture(record: SparePart | Article, request: FastifyRequest) {
  record.picture = await uploadedPicture(request);
  return { base64_pic: record.picture, base64_bn: record.picture };
}

const pictureFile = ({ picture }: SparePart | Article) =>
  new Bytes(Buffer.from(found(picture.split(',')[1]), 'base64'), /^data:([^;]+)/.exec(picture)![1]!);

const byCode = <T extends { code: string }>(records: T[], code: string | undefined) =>
  found(records.find((record) => record.code === decodeCode(code!).trim()));
const byId = <T extends { id: number }>(records: T[], id: string | undefined) =>
  found(records.find((record) => record.id === Number(id)));

export const stock: Area = (api) => {
  const parts = `${M}/stock/spare_parts`;

  api.get(parts, ({ world, query }) => {
    const [asset_code, stock_code] = [query['asset_code'], query['stock_code']].map((code) => decodeCode(code ?? ''));
    const asset = world.assets.find(({ code }) => code === asset_code);
    const place = world.stocks.find(({ code }) => code === stock_code);
    const rows = world.spareParts
      .filter((part) => !asset_code || isInBom(asset, part))
      .map((part) => {
        if (!place) return part;
        const level = levelsOf(world, part).find(({ stock_id }) => stock_id === place.id);
        return { ...part, quantity: level?.quantity ?? 0, bin: level?.bin ?? '', isKnown: !!level };
      })
      // A receipt may bring a part that never lay in the stock.
      .filter((part) => !('isKnown' in part) || part.isKnown || query['list'] === 'receipt')
      .filter(({ quantity }) => query['qty_over_0'] !== '1' || quantity > 0);
    return {
      items: page(rows, query, ['code', 'name', 'specification']).map(
        ({ id, code, name, specification, unit, bin, quantity, picture }) => ({
          ...{ id, code, name, specification, unit, bin, quantity, pic: picture ? 1 : 0 },
          ...(query['with_base64'] && { base64: picture }),
        }),
      ),
    };
  });

  api.get(`${parts}/:code`, ({ world, params }) => {
    const part = byCode(world.spareParts, params['code']);
    return {
      item: sparePartReply(world, part),
      stocks: levelsOf(world, part).map(({ stock_id, quantity, bin }) => {
        const { code, name } = found(world.stocks.find(({ id }) => id === stock_id));
        return { location_code: code, location_name: name, stock_quantity: quantity, stock_bin: bin };
      }),
      attachments: attachments(world)
        .filter(({ page: kind, target }) => kind === 'sp' && target === part.id)
        .map(({ id, name, ext }) => ({ id, name, ext })),
      transactions: movesOf(world, part).sort((a, b) => b.transaction_time.localeCompare(a.transaction_time)),
    };
  });

  api.post<SparePartInput>(`${parts}/`, ({ world, user, body }) => {
    need(user, 14);
    const id = world.newId();
    const code = body.sp_code?.trim() || `SP-${id}`;
    if (world.spareParts.some((part) => part.code === code)) throw refuse(400, 'DIALOG.CODE_EXIST');
    const part: SparePart = {
      ...{ id, code, name: '', specification: '', bin: '', quantity: 0, unit: '', price: 0 },
      ...{ minimum: null, maximum: null, description: '', stock_id: 1, picture: '' },
    };
    writePart(world, part, body);
    world.spareParts.push(part);
    return { id, code };
  });
  api.put<SparePartInput>(`${parts}/:code`, ({ world, user, params, body }) => {
    need(user, 14, 2);
    writePart(world, byCode(world.spareParts, params['code']), body);
  });

  const catalogue = `${M}/stock/articles`;

  api.get(`${catalogue}/`, ({ world, query }) => ({
    items: page(articles(world), query, ['code', 'name', 'specification']).map(
      ({ code, name, specification, picture }) => ({
        ...{ code, name, specification, pic: picture ? 1 : 0 },
        ...(query['with_base64'] && { base64: picture }),
      }),
    ),
  }));

  api.get(`${catalogue}/:code`, ({ world, params }) => {
    const article = byCode(articles(world), params['code']);
    return {
      item: articleReply(article),
      spare_parts: world.spareParts
        .filter(({ code }) => code.startsWith(article.code))
        .flatMap((part) =>
          levelsOf(world, part).map(({ stock_id, quantity, bin }) => {
            const { code, name } = found(world.stocks.find(({ id }) => id === stock_id));
            return {
              sp_code: part.code,
              sp_current_quantity: quantity,
              sp_unit: part.unit,
              location_code: code,
              location_name: name,
              sp_storage_bin: bin,
            };
          }),
        ),
    };
  });

  const articleValues = (body: ArticleInput) => {
    if (!body.sp_template_name?.trim()) throw refuse(400, 'The name is missing.');
    return {
      name: body.sp_template_name,
      specification: body.sp_template_specification ?? '',
      unit: body.sp_template_unit ?? '',
    };
  };
  api.post<ArticleInput>(`${catalogue}/`, ({ world, user, body }) => {
    need(user, 6);
    const id = world.newId();
    const article = { id, code: `AR-${id}`, picture: '', ...articleValues(body) };
    articles(world).push(article);
    return { id, code: article.code };
  });
  api.put<ArticleInput>(`${catalogue}/:code`, ({ world, user, params, body }) => {
    need(user, 6);
    Object.assign(byCode(articles(world), params['code']), articleValues(body));
  });

  api.post(`${parts}/:id/picture`, ({ world, params, request }) =>
    storePicture(byId(world.spareParts, params['id']), request),
  );
  api.get(`${parts}/:id/picture`, ({ world, params }) => pictureFile(byId(world.spareParts, params['id'])));
  api.post(`${catalogue}/:id/picture`, ({ world, params, request }) =>
    storePicture(byId(articles(world), params['id']), request),
  );
  api.get(`${catalogue}/:id/picture`, ({ world, params }) => pictureFile(byId(articles(world), params['id'])));
};
