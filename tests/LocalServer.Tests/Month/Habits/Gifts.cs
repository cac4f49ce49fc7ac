namespace Zorv.LocalServer.Tests;

/// <summary>All gifts to the favourite until her bond is as deep as it gets, then to the next.</summary>
internal sealed class Gifts : Habit
{
    private static bool CanGrow(CharacterObject student) =>
        FavorData.TryGetMaxFavorLevel(student.UniqueId, student.StarGrade, out var most) && student.FavorRank < most;

    public override void Buy()
    {
        foreach (var gift in Account.ItemInventory.Find(ItemCategory.Favor))
            if (Account.CharacterInventory.All.OrderByDescending(static one => one.FavorRank).ThenBy(static one => one.UniqueId)
                .FirstOrDefault(CanGrow) is CharacterObject friend)
                Player.Do<CharacterFavorNetworkTask>(task =>
                    (task.TargetCharacterId, task.ConsumedItemDBIdAndCount) = (friend.ServerId, new() { [gift.ServerId] = 1 }));
    }
}
