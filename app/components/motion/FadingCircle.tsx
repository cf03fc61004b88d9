import styles from "./motion.module.css";

const dots = Array.from({ length: 12 }, (_, place) => place);

/** The app's spinner: twelve dots in a ring that fade one after another. */
export function FadingCircle({ size = 80, color = "var(--mainTitleColor)" }: { size?: number; color?: string }) {
  return (
    <div className={styles.ring} style={{ width: size, height: size, color }}>
      {dots.map((dot) => (
        <i key={dot} style={{ rotate: `${dot * 30}deg`, animationDelay: `${dot * 100 - 1200}ms` }} />
      ))}
    </div>
  );
}
