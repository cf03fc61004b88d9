type Connectivity = "none" | "wifi" | "mobile";

interface NetworkInformation extends EventTarget {
  type?: string;
}

function network(): NetworkInformation | undefined {
  return (navigator as Navigator & { connection?: NetworkInformation }).connection;
}

export const connectivity = {
  now(): Connectivity {
    if (typeof navigator === "undefined") return "wifi";
    if (navigator.onLine === false) return "none";
    return network()?.type === "cellular" ? "mobile" : "wifi";
  },

  /** Reports each change once, even if two events announce it. */
  onChange(heard: (now: Connectivity) => void): () => void {
    let last = connectivity.now();
    const look = () => {
      const now = connectivity.now();
      if (now === last) return;
      last = now;
      heard(now);
    };
    const signs = new AbortController();
    const { signal } = signs;
    window.addEventListener("online", look, { signal });
    window.addEventListener("offline", look, { signal });
    network()?.addEventListener?.("change", look, { signal });
    return () => signs.abort();
  },
};
