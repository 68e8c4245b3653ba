import type { DetectedFace } from '../faces'

/** A point of the face mesh; `z` grows away from the camera, all three in pixels. */
export type MeshPoint = readonly [x: number, y: number, z: number]

type Expression = Omit<DetectedFace, 'box' | 'roll'>

/** Where some points of the mesh lie on an average head, in centimetres from its middle. */
const HEAD: Record<number, MeshPoint> = {
  1: [0, 1.13, 7.48],
  10: [0, -8.26, 4.48],
  33: [-4.45, -2.66, 3.17],
  61: [-2.46, 4.34, 4.28],
  133: [-1.86, -2.59, 3.76],
  152: [0, 9.4, 4.26],
  234: [-7.66, -0.67, -2.44],
  263: [4.45, -2.66, 3.17],
  291: [2.46, 4.34, 4.28],
  362: [1.86, -2.59, 3.76],
  454: [7.66, -0.67, -2.44],
}
const INDEXES = Object.keys(HEAD).map(Number)

/** Reads from the mesh how the head is held and what the face does. */
export function readExpression(mesh: readonly MeshPoint[]): Expression {
  const at = (index: number) => mesh[index] ?? [0, 0, 0]
  const length = (from: number, to: number) =>
    Math.hypot(...at(from).map((value, axis) => value - (at(to)[axis] ?? 0)))
  const opening = (outer: number, inner: number, ...lids: [upper: number, lower: number][]) =>
    lids.reduce((sum, [upper, lower]) => sum + length(upper, lower), 0) / lids.length / length(outer, inner)
  return {
    ...readAngles(at),
    // A shut eye measures about 0.12, an open narrow one 0.2: narrow eyes must not count as shut.
    rightEyeOpen: share(opening(33, 133, [160, 144], [159, 145], [158, 153]), 0.12, 0.26),
    leftEyeOpen: share(opening(263, 362, [387, 373], [386, 374], [385, 380]), 0.12, 0.26),
    // A mouth at rest is about half as wide as the outer corners of the eyes are apart.
    smileProbability: share(length(61, 291) / length(33, 263), 0.6, 0.75),
  }
}

const share = (value: number, none: number, all: number) =>
  Math.min(Math.max((value - none) / (all - none), 0), 1)

/**
 * Fits the average head to the points in the picture. The mesh's own depths are not used, because they change with
 * the size of the cut-out.
 */
function readAngles(at: (index: number) => MeshPoint): Pick<Expression, 'yaw' | 'pitch'> {
  const sum = (of: (head: MeshPoint, point: MeshPoint) => number) =>
    INDEXES.reduce((total, index) => total + of(HEAD[index] as MeshPoint, at(index)), 0)
  const mean = (axis: number) => sum(head => head[axis] as number) / INDEXES.length
  const [middleY, middleZ] = [mean(1), mean(2)]
  const [yy, yz, zz] = [
    sum(([, y]) => (y - middleY) ** 2),
    sum(([, y, z]) => (y - middleY) * (z - middleZ)),
    sum(([, , z]) => (z - middleZ) ** 2),
  ]
  const rest = yy * zz - yz * yz
  /** How far one centimetre along each axis of the head moves a point across or down the picture. */
  const row = (axis: 0 | 1) => {
    const [x, y, z] = [
      sum((head, point) => head[0] * point[axis]),
      sum((head, point) => (head[1] - middleY) * point[axis]),
      sum((head, point) => (head[2] - middleZ) * point[axis]),
    ]
    return [x / sum(([side]) => side * side), (y * zz - z * yz) / rest, (z * yy - y * yz) / rest] as const
  }
  const [across, down] = [row(0), row(1)]
  const scale = (Math.hypot(...across) + Math.hypot(...down)) / 2
  const degrees = (sine: number) => (Math.asin(Math.min(Math.max(sine, -1), 1)) * 180) / Math.PI
  return {
    yaw: degrees(across[2] / scale),
    pitch: degrees(-down[2] / scale),
  }
}
