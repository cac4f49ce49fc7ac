/*
 * Shows what a finished schedule has brought, with the students and, if given, the number of runs.
 * SetData must come before opening, as it merely stores the values that OnOpened then draws.
 * Leaving through OnBack runs the caller's callback.
 */
namespace Zorv.Screens;

/// <summary>What a schedule has brought, and to which students.</summary>
public sealed class UIAcademyScheduleResult : UIBase
{
    [Bind] public Label zoneNameLabel = null!;
    [Bind] public SceneObject studentEmptyLabel = null!;
    [Bind] public SceneObject repeatCountRoot = null!;
    [Bind] public Label repeatCountLabel = null!;
    [Bind] public UISmallParcelList parcelList = null!;
    [Bind] public UIAcademyStudentThumbnail[] thumbnails = [];

    private string zoneName = "";
    private List<VisitingCharacterDB> visitors = [];
    private List<ParcelInfo> rewardList = [], extraRewardList = [];
    private long? repeatCount;
    private Action? closeCallback;

    /// <summary>
    /// Null lists become empty ones here, so OnOpened need not test them. A null repeat count has
    /// its own meaning: the count is hidden.
    /// </summary>
    public void SetData(string zone, List<VisitingCharacterDB>? vistorList, List<ParcelInfo> rewards, List<ParcelInfo>? extraRewards,
        long? repeats, Action? closed)
    {
        zoneName = zone;
        visitors = vistorList ?? [];
        rewardList = rewards;
        extraRewardList = extraRewards ?? [];
        repeatCount = repeats;
        closeCallback = closed;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        zoneNameLabel.Text = zoneName;
        // Slots are filled from the ids that OwnedOf returns, not from all visitors, so the empty
        // label can show even when there were visitors.
        var owned = AcademyZones.OwnedOf(visitors);
        for (var i = 0; i < thumbnails.Length; i++)
        {
            thumbnails[i].SceneObject.SetActive(i < owned.Count);
            if (i >= owned.Count)
                continue;
            var id = owned[i];
            thumbnails[i].SetThumbnail(id, true);
            // The bonus needs an extra reward of FavorExp with this student's id and an amount of
            // at least 1. SetThumbnail has just cleared it, so this order matters.
            thumbnails[i].SetBonus(extraRewardList.Exists(extra => extra is { Key.Type: ParcelType.FavorExp, Amount: >= 1 }
                && extra.Key.Id == id));
        }
        studentEmptyLabel.SetActive(owned.Count == 0);
        parcelList.ClearItems();
        parcelList.SetList(rewardList);
        repeatCountRoot.SetActive(repeatCount != null);
        if (repeatCount is long count)
            repeatCountLabel.Text = ScreenLooks.Localize("UI_Sweep_Count", count);
    }

    public override void OnBack()
    {
        // The callback is taken out and cleared before it runs, so a further OnBack, even one
        // caused by the callback itself, does not run it twice.
        var closed = closeCallback;
        closeCallback = null;
        closed?.Invoke();
        base.OnBack();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SampleAcademy.Fill();
        var students = ZorvAccount.Instance.CharacterInventory.All.Take(3).Select(static student => student.UniqueId).ToList();
        // One extra reward, for the first student, lets a single thumbnail show the bonus beside
        // others without it.
        SetData(DataManager.Need<LocalizeEtcData>().GetName(DataManager.Need<AcademyData>().ZoneData.First().LocalizeEtcId),
            students.ConvertAll(static id => new VisitingCharacterDB { UniqueId = id }),
            [new(ParcelType.Currency, (long)CurrencyTypes.Gold, 2000), new(ParcelType.Item, 500, 1),
                .. students.Select(static id => new ParcelInfo(ParcelType.FavorExp, id, 15))],
            [new(ParcelType.FavorExp, students[0], 15)], 3, null);
    }
}
