namespace Zorv.Screens;

/// <summary>A gift on its way from the list to a student.</summary>
public sealed class CafeGiveGiftProcess
{
    public long SelectedItemServerId { get; private set; } = long.MinValue;

    public bool IsStarted { get; private set; }

    public void OnStartGiveGiftProcess(long itemServerId)
    {
        SelectedItemServerId = itemServerId;
        IsStarted = true;
    }

    /// <summary>The gift was let go over a student, or over the floor.</summary>
    public void OnTouchEnd(CafeCharacter? cafeCharacter)
    {
        if (!IsStarted)
            return;
        var gift = SelectedItemServerId;
        IsStarted = false;
        SelectedItemServerId = long.MinValue;
        if (cafeCharacter == null)
            return;
        if (ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(cafeCharacter.UniqueId) is not [var student, ..])
            UIManager.Instance.OpenMessagePopup("POPUP_MESSAGE_GIFT_FAIL");
        else if (student.IsMaxFavorRank)
            UIManager.Instance.OpenMessagePopup("POPUP_MESSAGE_FAVORLEVEL_MAX");
        else
            UIManager.Instance.OpenAsync<UICafeGiveGiftPopup>(popup => popup.SetData(gift, student));
    }
}

/// <summary>How much a student likes a gift.</summary>
public static class GiftLook
{
    /// <summary>As many of her favourite tags as count.</summary>
    public static int LikedTags(ItemObject gift, long characterId) => (int)Coefficient(gift, characterId) - 1;

    public static long Coefficient(ItemObject gift, long characterId) =>
        DataManager.Need<ItemData>().TryGetTags(gift.UniqueId, out var tags)
        && DataManager.Need<ItemData>().TryGetData(gift.UniqueId, out var row)
        && DataManager.Need<AcademyData>().TryGetCharacterFavorItemTags(characterId, out var liked)
            ? CafeService.CalcGiveGiftTagCoefficient(tags, liked, row.MaxGiftTags) : 1;
}
