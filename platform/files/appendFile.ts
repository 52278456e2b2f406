import { File } from 'expo-file-system';

/** A part of a form as both ways of sending read it: requests by its address, `fetch` by its bytes. */
class FormFile {
  constructor(
    readonly uri: string,
    readonly name: string,
    readonly type: string,
  ) {}

  // A method and not a field: the phone's request accepts only plain data.
  bytes(): Promise<Uint8Array> {
    return new File(this.uri).bytes();
  }
}

/** Adds a local file to a form; the phone reads its bytes while it sends. */
export async function appendFile(form: FormData, uri: string, name: string, type: string) {
  form.append('file', new FormFile(uri, name, type) as unknown as Blob);
}
