export interface Location {
  id: number;
  code: string;
  name: string;
  depth: number;
  /** Nested-set bounds: a location holds those whose bounds lie within its own. */
  lft: number;
  rgt: number;
  parent_id: number;
}

/** Two blanks a level. */
const TREE = `
WN Werk Nord
  WN-MELT Melt shop
    WN-MELT-F Furnace hall
      WN-MELT-F1 Furnace 1
      WN-MELT-F2 Furnace 2
    WN-MELT-S Scrap yard
  WN-CAST Casting hall
    WN-CAST-A Line A
      WN-CAST-A1 Die casting cell A1
      WN-CAST-A2 Die casting cell A2
    WN-CAST-B Line B
      WN-CAST-B1 Die casting cell B1
  WN-MACH Machining
    WN-MACH-1 Milling
    WN-MACH-2 Turning
  WN-SURF Oberflächentechnik und Pulverbeschichtung
  WN-UTIL Utilities
    WN-UTIL-C Compressor room
    WN-UTIL-W Cooling water
      WN-UTIL-W1 Pump pit
        WN-UTIL-W1V Valve gallery
    WN-UTIL-E Substation
  WN-LOG Warehouse and shipping
  WN-EXT Extension hall (under construction)
`;

export function createLocations(): Location[] {
  const open: Location[] = [];
  const locations: Location[] = [];
  let bound = 0;
  const close = (depth: number) => {
    while (open.length > depth) open.pop()!.rgt = ++bound;
  };
  for (const line of TREE.trim().split('\n')) {
    const [, indent, code, name] = /^( *)(\S+) (.+)$/.exec(line)!;
    const depth = indent!.length / 2;
    close(depth);
    const location = {
      id: locations.length + 1,
      code: code!,
      name: name!,
      depth,
      lft: ++bound,
      rgt: 0,
      parent_id: open.at(-1)?.id ?? 0,
    };
    locations.push(location);
    open.push(location);
  }
  close(0);
  return locations;
}
