namespace Zorv.Screens;

public enum CharacterDetailDisplayState
{
    None = 0,
    HasCharacter = 1,

    /// <summary>As the tables know her, owned or not: a preview of a recruitment.</summary>
    DefaultInfo = 2,
    ExchangeCharacterByGoods = 3,
}

/// <summary>The student that the detail screen shows, and the others through which one can leaf from there.</summary>
public sealed class CharacterDetailData
{
    public CharacterDetailData(List<long> showIds, long showCharacterId, List<long>? listAll, bool isDefaultInfo)
    {
        ShowIds = showIds;
        ShowCharacterId = showCharacterId;
        isShowMaxStatInfo = true;
        State = isDefaultInfo ? CharacterDetailDisplayState.DefaultInfo
            : HasCharacter ? CharacterDetailDisplayState.HasCharacter : CharacterDetailDisplayState.ExchangeCharacterByGoods;
        foreach (var id in listAll ?? [])
            (ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(id) ? OwnedCharacterIds : NotOwnedCharacterIds).Add(id);
    }

    public List<long> OwnedCharacterIds { get; } = [];

    public List<long> NotOwnedCharacterIds { get; } = [];

    /// <summary>In the order of the list that she was opened from.</summary>
    public List<long> ShowIds { get; set; }

    public long ShowCharacterId { get; set; }

    public CharacterDetailDisplayState State { get; set; }

    public bool isShowMaxStatInfo { get; set; }

    public CharacterExcel CharacterExcel => DataManager.Need<CharacterData>().GetCharacterData(ShowCharacterId);

    public CharacterObject? CharObj => ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(ShowCharacterId)?[0];

    public bool HasCharacter => ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(ShowCharacterId);

    /// <summary>An owned student shows what she has.</summary>
    public bool IsShowMaxStat() => isShowMaxStatInfo && (State == CharacterDetailDisplayState.DefaultInfo || !HasCharacter);

    public void MoveNotOwnedToOwned(long ownedCharacterId)
    {
        if (!ZorvAccount.Instance.CharacterInventory.HasObjectWithSameUniqueId(ownedCharacterId))
            return;
        NotOwnedCharacterIds.Remove(ownedCharacterId);
        if (!OwnedCharacterIds.Contains(ownedCharacterId))
            OwnedCharacterIds.Add(ownedCharacterId);
    }

    /// <summary>The student's neighbours, so that leafing finds them ready.</summary>
    public void PreLoadResource()
    {
        if (!ShowIds.Contains(ShowCharacterId))
            return;
        foreach (var isNext in new[] { true, false })
        {
            if (!DataManager.Need<CharacterData>()
                .TryGetCharacterData(UIService.GetPrevOrNextElementFromList(ShowIds, ShowCharacterId, isNext), out var row))
                continue;
            ResourceService.LoadAsync<Texture>(row.CollectionBGTexturePath, null);
            ResourceService.LoadAsync<PortraitSpineCharacter>(row.SpineResourceName, null);
        }
    }
}
