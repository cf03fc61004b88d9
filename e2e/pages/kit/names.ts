/** What people call themselves, and what rows and boxes have to bear. */
export const names = [
  "Ada",
  "W".repeat(64),
  "مرحبا بالعالم مرحبا بالعالم مرحبا بالعالم",
  "👍🏽".repeat(50),
  "",
  "一位名字特别长的同事来自销售部门和东部地区的分公司",
];
