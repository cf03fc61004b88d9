const corners = `
attribute vec2 corner;
varying vec2 at;
void main() {
  at = vec2(corner.x + 1.0, 1.0 - corner.y) / 2.0;
  gl_Position = vec4(corner, 0.0, 1.0);
}`;

/** Smooths skin, but never across an edge, and brightens everything a little. */
const smoothing = `
precision mediump float;
varying vec2 at;
uniform sampler2D picture;
uniform vec2 pixel;

float skinAt(vec3 colour) {
  float blueness = dot(colour, vec3(-0.169, -0.331, 0.5));
  float redness = dot(colour, vec3(0.5, -0.419, -0.081));
  return smoothstep(0.01, 0.05, redness) * (1.0 - smoothstep(0.2, 0.26, redness)) * (1.0 - smoothstep(0.0, 0.04, blueness));
}

void main() {
  vec3 here = texture2D(picture, at).rgb;
  vec3 sum = here;
  float total = 1.0;
  float skin = skinAt(here);
  if (skin > 0.0) {
    for (int step = 0; step < 12; step++) {
      float angle = float(step) * 2.4;
      float radius = 2.0 + float(step) * 0.6;
      vec3 near = texture2D(picture, at + vec2(cos(angle), sin(angle)) * radius * pixel).rgb;
      float weight = max(0.0, 1.0 - 7.0 * distance(near, here));
      sum += near * weight;
      total += weight;
    }
  }
  vec3 even = mix(here, sum / total, 0.8 * skin);
  gl_FragColor = vec4(even + 0.15 * even * (1.0 - even), 1.0);
}`;

/** In milliseconds. If frames take longer, the effect is not worth its cost. */
const slowFrame = 25;
const slowFor = 2_000;

export interface Beauty {
  track: MediaStreamTrack;
  stop(): void;
}

/** A second video, drawn from each camera frame. Undefined if the browser has no WebGL. */
export function beautify(camera: HTMLVideoElement, onFailure: () => void): Beauty | undefined {
  const canvas = document.createElement("canvas");
  // The sender uses the track's size before the first frame is drawn.
  Object.assign(canvas, { width: camera.videoWidth, height: camera.videoHeight });
  const gl = canvas.getContext("webgl", { alpha: false, antialias: false, depth: false });
  if (!gl) return undefined;
  const program = buildProgram(gl);
  if (!program) return undefined;
  const pixel = gl.getUniformLocation(program, "pixel");
  let slowSince = performance.now();
  let awaited = 0;
  let frames = 0;

  const draw = (): void => {
    awaited = camera.requestVideoFrameCallback(draw);
    // The system may reset the graphics card; nothing would be drawn any more.
    if (gl.isContextLost()) {
      onFailure();
      return;
    }
    const { videoWidth: width, videoHeight: height } = camera;
    const start = performance.now();
    if (canvas.width !== width || canvas.height !== height) {
      Object.assign(canvas, { width, height });
      gl.viewport(0, 0, width, height);
    }
    gl.uniform2f(pixel, 1 / width, 1 / height);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGB, gl.RGB, gl.UNSIGNED_BYTE, camera);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
    frames += 1;
    if (frames % 10 !== 0) return;
    // Reading a pixel back waits until the drawing is finished.
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    const now = performance.now();
    if (now - start < slowFrame) slowSince = now;
    else if (now - slowSince > slowFor) onFailure();
  };
  // Draw now, so that the track has its first frame at once.
  draw();
  const [track] = canvas.captureStream().getVideoTracks();
  return (
    track && {
      track,
      stop() {
        camera.cancelVideoFrameCallback(awaited);
        // Keep the last frame until every view has its replacement: an ended track turns black.
        setTimeout(() => {
          track.stop();
          gl.getExtension("WEBGL_lose_context")?.loseContext();
        }, 500);
      },
    }
  );
}

/** A program that draws one texture over the whole canvas. */
function buildProgram(gl: WebGLRenderingContext): WebGLProgram | undefined {
  const program = gl.createProgram();
  for (const [kind, source] of [
    [gl.VERTEX_SHADER, corners],
    [gl.FRAGMENT_SHADER, smoothing],
  ] as const) {
    const shader = gl.createShader(kind) as WebGLShader;
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  }
  gl.linkProgram(program);
  // biome-ignore lint/correctness/useHookAtTopLevel: not a React hook
  gl.useProgram(program);
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
  gl.bufferData(gl.ARRAY_BUFFER, new Float32Array([-1, -1, 1, -1, -1, 1, 1, 1]), gl.STATIC_DRAW);
  const corner = gl.getAttribLocation(program, "corner");
  gl.enableVertexAttribArray(corner);
  gl.vertexAttribPointer(corner, 2, gl.FLOAT, false, 0, 0);
  gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
  // Textures whose size is no power of two need exactly these settings.
  for (const side of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) gl.texParameteri(gl.TEXTURE_2D, side, gl.CLAMP_TO_EDGE);
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
  return gl.getProgramParameter(program, gl.LINK_STATUS) ? program : undefined;
}
