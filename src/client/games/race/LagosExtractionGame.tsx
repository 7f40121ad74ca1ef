export default ({ onClose }: { isOpen: boolean; onClose(): void }) => (
  <button type="button" onClick={onClose}>
    Back to arcades
  </button>
);
