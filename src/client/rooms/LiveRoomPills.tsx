export default function LiveRoomPills() {
  return null;
}
