/** Difficult names that rows and boxes must be able to show. */
export const names = [
  "Ada",
  "W".repeat(64),
  "مرحبا بالعالم مرحبا بالعالم مرحبا بالعالم",
  "👍🏽".repeat(50),
  "",
  "一位名字特别长的同事来自销售部门和东部地区的分公司",
];
