import { A, found, M, need, page, refuse, type Call, type Area } from '../core/api';
import { sample, type World } from '../plant/world';
import type { Values } from '../stock/documents';
import { fieldsOf, taken } from './documents';

const CITIES = [
  '22525 Hamburg|Deutschland',
  '67000 Strasbourg|France',
  '541-0041 Osaka|Japan',
  '24103 Kiel|Deutschland',
];
const FORM = [
  ...['phone', 'email', 'addr_line_1', 'addr_line_2', 'post_code', 'city', 'country', 'website', 'description'],
  ...['is_supplier', 'is_manufacturer', 'is_sub_contractor'],
].map((member) => `supplier_${member}`);
const FLAGS = FORM.filter((member) => member.includes('_is_'));

/** What the register holds of a supplier beside code and name, by his id. */
const cards = sample(
  ({ suppliers }) =>
    new Map<number, Values>(
      suppliers.map(({ id, name }) => {
        const [place = '', country = ''] = CITIES[id % CITIES.length]!.split('|');
        const [post_code = '', ...city] = place.split(' ');
        const site = `${name.split(' ')[0]!.toLowerCase()}.example`;
        return [
          id,
          {
            supplier_phone: id % 4 ? `+49 40 7123${100 + id}` : '',
            supplier_email: `sales@${site}`,
            supplier_addr_line_1: `Industriestraße ${id * 3}`,
            supplier_addr_line_2: '',
            supplier_post_code: post_code,
            supplier_city: city.join(' '),
            supplier_country: country,
            supplier_website: `www.${site}`,
            supplier_description:
              id % 3 === 1
                ? '<p>Orders before <b>10:00</b> leave the same day.</p><script>document.title = 1</script>'
                : '',
            supplier_is_supplier: 1,
            supplier_is_manufacturer: id % 3 === 0 ? 1 : 0,
            supplier_is_sub_contractor: id % 8 === 0 ? 1 : 0,
            supplier_ff_1: `K-${4000 + id}`,
            supplier_ff_2: String(id % 9),
          },
        ];
      }),
    ),
);

/** The parts that a supplier sells, under his own numbers. */
export const referencesOf = ({ spareParts }: World, supplier: number) =>
  spareParts
    .filter(({ id }) => id % 6 === supplier % 6)
    .map((part) => ({ id: supplier * 100 + part.id, part, number: `${100 + supplier}.${part.code.slice(3, 7)}` }));

export const suppliers: Area = (api) => {
  const path = `${A}/purchase/suppliers`;

  api.get(`${M}/purchase/suppliers`, ({ world, query }) => ({
    items: page(world.suppliers, query, ['code', 'name']),
  }));

  const find = ({ world, params }: Call<unknown>) => found(world.suppliers.find(({ code }) => code === params['code']));

  api.get(`${M}/purchase/suppliers/:code`, (call) => {
    const { id, code, name } = find(call);
    const references = referencesOf(call.world, id);
    return {
      item: { supplier_id: id, supplier_code: code, supplier_name: name, ...cards(call.world).get(id) },
      contact: [
        { contact_name: 'Heike Paulsen', contact_role: 'Vertriebsinnendienst' },
        { contact_name: 'Marc Dupuis', contact_role: 'Technical support' },
      ].slice(0, id % 3),
      reference: references.map(({ part, number }) => ({
        ...{ sp_code: part.code, sp_name: part.name, supplier_reference: number },
      })),
    };
  });

  const write = ({ world, body }: Call<Values>, id: number) => {
    const card = taken(body, [...FORM, ...fieldsOf('pur_supplier')]);
    for (const flag of FLAGS) card[flag] = Number(card[flag]);
    cards(world).set(id, card);
  };
  const nameOf = ({ user, body }: Call<Values>) => {
    need(user, 20, 2);
    const name = String(body['supplier_name'] ?? '').trim();
    if (!name) throw refuse(400, 'The name is missing.');
    return name;
  };

  api.post<Values>(path, (call) => {
    const { world, body } = call;
    const name = nameOf(call);
    const id = world.newId();
    const code = String(body['supplier_code'] ?? '').trim() || `S${id}`;
    if (world.suppliers.some((known) => known.code === code)) throw refuse(409, `The code ${code} is taken.`);
    world.suppliers.push({ id, code, name });
    write(call, id);
    return { id, new_code: code };
  });
  api.put<Values>(`${path}/:code`, (call) => {
    const supplier = find(call);
    supplier.name = nameOf(call);
    write(call, supplier.id);
  });
};
