/** The browser knows a picked file's type, which its address doesn't show. */
export async function appendFile(form: FormData, uri: string, name: string, type: string) {
  const bytes = await (await fetch(uri)).blob();
  form.append('file', new File([bytes], name, { type: bytes.type || type }));
}
