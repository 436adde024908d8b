let calls = 0;

/** Asks a service that answers by a script, which calls a function by its name. */
export function jsonp<Reply>(url: string, query: Record<string, string>, timeout = 10_000): Promise<Reply> {
  const callback = `jsonp${++calls}`;
  const callbacks = window as unknown as Record<string, (reply: Reply) => void>;
  const script = document.createElement('script');
  const answered = new Promise<Reply>((resolve, reject) => {
    callbacks[callback] = resolve;
    script.onerror = () => reject(new Error(`No answer from ${url}`));
    setTimeout(script.onerror, timeout);
  });
  script.src = `${url}?${new URLSearchParams({ ...query, callback })}`;
  document.head.append(script);
  return answered.finally(() => {
    script.remove();
    // The script may still come and call.
    callbacks[callback] = () => undefined;
  });
}
