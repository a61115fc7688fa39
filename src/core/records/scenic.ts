export interface ScenicArea {
  scenicId: number
  name: string
}

export interface ScenicSpot {
  spotId: number
  name: string
}

export interface ScenicGate {
  gateId: number
  name: string
}
