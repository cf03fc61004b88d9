/** The first page of whoever is not signed in. */
export function NewLoginWidget() {
  return (
    <main>
      <h1>Kestova</h1>
    </main>
  );
}
