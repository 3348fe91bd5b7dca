// Which article this is stands in the address: code, day, number.
const asked = new URLSearchParams (location.search);
document.getElementById ("about").textContent =
    [asked.get ("code"), asked.get ("day"), asked.get ("n") && "第" + asked.get ("n") + "条"].filter (Boolean).join ("　");
