/**
 * Runs in the page before its scripts. Without a graphics card, each frame of a 3D game keeps all cores busy for a while, so only two a
 * second are drawn. The game itself runs at full speed, and its last drawn frame stays visible.
 */
export function drawFewFrames(): void {
  let drawnAt = 0;
  const isDrawn = () => {
    // The same during a whole frame.
    const now = Number(document.timeline.currentTime);
    if (now - drawnAt > 500) drawnAt = now;
    return now === drawnAt;
  };
  const context = WebGL2RenderingContext.prototype as unknown as Record<string, (...values: unknown[]) => void>;
  for (const name of ['clear', 'drawArrays', 'drawArraysInstanced', 'drawElements', 'drawElementsInstanced']) {
    const draw = context[name];
    context[name] = function (...values) {
      if (isDrawn()) draw?.apply(this, values);
    };
  }
}
