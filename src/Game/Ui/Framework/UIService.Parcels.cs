namespace Zorv.Ui;

/// <summary>One thing that the reveal screen uncovers.</summary>
public readonly record struct RewardConfirmData(ParcelType type, long Id, bool isNew);

/// <summary>Lists of what a server operation granted, as they are shown.</summary>
public static partial class UIService
{
    /// <summary>The same objects, by type and id; equal keys keep the server's order.</summary>
    public static List<ParcelInfo> ParcelResultDBToParcelInfos(ParcelResultDB? parcelDBs, CurrencyTransaction? cost = null) =>
        [.. (parcelDBs?.DisplaySequence ?? []).OrderBy(static parcel => parcel.Key.Type).ThenBy(static parcel => parcel.Key.Id)];

    /// <summary>Students that were there before become what a duplicate gives. Changes the list.</summary>
    public static void ConvertCharactersToStones(List<ParcelInfo>? parcelInfos, IReadOnlyCollection<long>? newCharacterIds)
    {
        if (parcelInfos == null)
            return;
        var known = parcelInfos.FindAll(parcel => parcel.Key.Type == ParcelType.Character
            && newCharacterIds?.Contains(parcel.Key.Id) != true);
        parcelInfos.RemoveAll(known.Contains);
        foreach (var parcel in known)
            parcelInfos.AddRange(DuplicateRewards(parcel.Key.Id) ?? []);
    }

    private static IEnumerable<ParcelInfo>? DuplicateRewards(long characterId) =>
        DataManager.Need<CharacterData>().TryGetCharacterDuplicatedRewardData(characterId, out var data) ? data!.DuplicateRewards : null;

    /// <summary>The same after a reveal, which knows what was new. Changes the list, and gives it summed up.</summary>
    public static IEnumerable<ParcelInfo> ConvertDuplicatedCharacters(List<ParcelInfo> parcelInfos,
        List<RewardConfirmData>? rewardConfirmDatas)
    {
        var given = new List<ParcelInfo>();
        for (var i = parcelInfos.Count - 1; i >= 0; i--)
        {
            var key = parcelInfos[i].Key;
            if (key.Type is not (ParcelType.Character or ParcelType.TSS)
                || rewardConfirmDatas?.Exists(reveal => !reveal.isNew && reveal.Id == key.Id) != true
                || DuplicateRewards(key.Id) is not IEnumerable<ParcelInfo> rewards)
                continue;
            given.AddRange(rewards);
            parcelInfos.RemoveAt(i);
        }
        parcelInfos.AddRange(given);
        return ParcelService.Summarize(parcelInfos, true) ?? parcelInfos;
    }

    public static List<RewardConfirmData>? GenerateRewardConfirmDatas(ParcelResultDB? result)
    {
        if (result == null)
            return null;
        var parcels = ParcelResultDBToParcelInfos(result);
        ConvertCharactersToStones(parcels, result.CharacterNewUniqueIds);
        return GenerateRewardConfirmDatas(parcels, result.DisplaySequence);
    }

    /// <summary>In display order. Each reveal uses up one arrival, so the second of two is no longer new.</summary>
    public static List<RewardConfirmData> GenerateRewardConfirmDatas(List<ParcelInfo>? parcelInfos, List<ParcelInfo>? displaySequence)
    {
        var arrivals = (parcelInfos ?? []).Where(static parcel => parcel.Key.Type is ParcelType.Character or ParcelType.TSS)
            .Select(static parcel => parcel.Key.Id).ToList();
        return [.. (displaySequence ?? []).Where(static parcel => parcel.Key.Type == ParcelType.Character).Select(parcel =>
        {
            var isSupport = DataManager.Need<CharacterData>().TryGetCharacterData(parcel.Key.Id, out var row)
                && row.SquadType == SquadType.TSS;
            return new RewardConfirmData(isSupport ? ParcelType.TSS : ParcelType.Character, parcel.Key.Id, arrivals.Remove(parcel.Key.Id));
        })];
    }

    /// <summary>Merges by id alone. Changes the amounts of the first list's parcels.</summary>
    public static List<ParcelInfo> MergeDuplicateElement(List<ParcelInfo> originList, IEnumerable<ParcelInfo> addList)
    {
        foreach (var parcel in addList)
            if (originList.Find(other => other.Key.Id == parcel.Key.Id) is ParcelInfo same)
                same.Amount += parcel.Amount;
            else
                originList.Add(parcel);
        return originList;
    }

    public static List<ParcelInfo> MergeDuplicateElement(IEnumerable<ParcelInfo> list) => MergeDuplicateElement([], list);
}
