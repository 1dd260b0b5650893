import { pedir } from '../platform/red.ts';

async function texto(lugar: string, limite: number): Promise<string | undefined> {
  const { estado, texto } = await pedir(lugar, { limite }).desenlace;
  return estado === 200 ? texto : undefined;
}

/**
 * The login page's own request, 30 seconds. It says nothing to the user: the result is the answer's text, or
 * nothing when there is none with status 200.
 */
export const GET = (lugar: string): Promise<string | undefined> => texto(lugar, 30_000);

/** The same with 6 seconds, for servers that may not be there at all. */
export const GET_kiv_ver = (lugar: string): Promise<string | undefined> => texto(lugar, 6_000);
