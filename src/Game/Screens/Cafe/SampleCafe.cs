/*
 * Fills the sample account with a cafe built from the furniture template that Template points to,
 * plus an inventory entry for each furniture key. Fill joins both lists, numbers the pieces, and
 * hands them over with guests, currencies and presets. Template is read during Fill, so it must be
 * set before, and must be a valid index into the template list.
 */
namespace Zorv.Screens;

/// <summary>A furnished cafe with guests, to look at.</summary>
internal static class SampleCafe
{
    private const int Guests = 5;

    /// <summary>Which of the suggested rooms it is.</summary>
    public static int Template { get; set; }

    public static void Fill()
    {
        var account = SampleAccount.Fill();
        var now = ServerClock.Now;
        var number = 9000L;
        var data = DataManager.Need<CafeData>();
        var pieces = new List<FurnitureDB>();
        // If the template isn't found, the room stays unfurnished and only the inventory is
        // filled.
        if (data.TryGetFurnitureTemplateExcel(data.TemplateExcels.ElementAt(Template).FurnitureTemplateId, out _, out var elements))
            pieces.AddRange(elements!.Select(static element => new FurnitureDB
            {
                UniqueId = element.FurnitureId,
                Location = element.Location,
                PositionX = element.PositionX,
                PositionY = element.PositionY,
                Rotation = element.Rotation,
                StackCount = 1,
            }));
        // The remainder varies the stacks from 1 to 3: id 7 gives 1 + 1 = 2.
        foreach (var id in data.FurnitureKeys)
            pieces.Add(new FurnitureDB { UniqueId = id, StackCount = 1 + id % 3, Location = FurnitureLocation.Inventory });
        // Numbered after both lists are joined, so placed and stored pieces share one run of ids:
        // 9000, 9001 and so on.
        foreach (var piece in pieces)
            piece.ServerId = number++;
        account.CafeInfo.SyncCafeInfo(new CafeDB
        {
            AccountId = account.AccountInfo.AccountServerId,
            CafeRank = 2,
            LastUpdate = now,
            FurnitureDBs = pieces,
            // The first waits for her greeting.
            CafeVisitCharacterDBs = account.CharacterInventory.All.Take(Guests).Index().ToDictionary(static guest => guest.Item.UniqueId,
                guest => new CafeDB.CafeCharacterDB
                {
                    UniqueId = guest.Item.UniqueId,
                    ServerId = guest.Item.ServerId,
                    LastInteractTime = guest.Index == 0 ? default : now,
                }),
            CurrencyDict = new() { [CurrencyTypes.ActionPoint] = 3200, [CurrencyTypes.Gold] = 1_250_000 },
            UpdateTimeDict = new() { [CurrencyTypes.ActionPoint] = now, [CurrencyTypes.Gold] = now },
        }, true);
        // Five slots, of which 0 and 1 count as filled; server ids run from 1 to 5.
        account.CafeInfo.SyncPresets([.. Enumerable.Range(0, 5).Select(static slot => new CafePresetDB
        {
            ServerId = slot + 1,
            SlotId = slot,
            PresetName = "",
            IsEmpty = slot > 1,
        })]);
    }
}
