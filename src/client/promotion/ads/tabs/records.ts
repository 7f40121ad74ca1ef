/** All in naira. */
export interface AdvertWallet {
  available: number;
  locked: number;
  refunds: number;
  credits: number;
  lifetimeSpend: number;
  lifetimeRevenueEst: number;
}

export interface AdvertTransaction {
  id: string;
  label: string;
  desc: string;
  date: string;
  /** The amount as shown. */
  amt: string;
  /** The CSS colour of the amount. */
  color: string;
}

export interface PromoteCampaign {
  id: string;
  title: string;
  goal: string;
  audience: string;
  /** "Active", "Paused" or another text. */
  status: string;
  budget: string | number;
  /** Naira. */
  spent: number;
  views: number;
  clicks: number;
  createdDate: string;
}
