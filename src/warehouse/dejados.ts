import { borrador } from '../shell/borrador.ts';

/** What has to be known of documents that were left unfinished, by their numbers, when they are opened again. */
export function dejados<T>(nombre: string) {
  const lugar = borrador<Record<string, T>>(nombre, 'id_emp_kiv', 'id_suc_kiv');
  const leer = async () => (await lugar.leer()) ?? {};
  return {
    leer: async (numero: string): Promise<T | undefined> => (await leer())[numero],
    /** Without a value there is nothing to know any more. */
    async anotar(numero: string, valor?: T): Promise<void> {
      const { [numero]: antes, ...otros } = await leer();
      if (valor ?? antes) await lugar.guardar({ ...otros, ...(valor && { [numero]: valor }) });
    },
  };
}
