import { archivosEnBase } from '../../src/platform/archivos.ts';
import { cajon } from '../../src/platform/cajon.ts';

const usar = cajon('aparato', 'archivos');

/** The device's disk, apart from the stores that the app uses and clears. */
export const disco = {
  ...archivosEnBase('aparato'),
  todas: async () => (await usar('readonly', (archivos) => archivos.getAllKeys())).map(String),
};
