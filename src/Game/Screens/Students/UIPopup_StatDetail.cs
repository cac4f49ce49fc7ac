/*
 * Builds one slot for each row of the stat table by copying a hidden template, then has the grid
 * lay the copies out. Initialize clears the former slots before it adds new ones, and closing the
 * popup clears them too, so SlotList holds just the copies now on screen. Each slot takes its
 * numbers from the owned character when there is one, and otherwise from stats calculated for the
 * shown character.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>All values of a student, in the groups of their table.</summary>
public sealed class UIPopup_StatDetail : UIBase
{
    [Bind] public UIStatDetailSlot SlotPrefab = null!;
    [Bind] public Grid Grid = null!;
    [Bind(Optional = true)] public ScrollView? scrollView;

    private readonly List<UIStatDetailSlot> SlotList = [];

    public void Initialize(CharacterDetailData detailInfo)
    {
        // The template stays hidden and serves for copying, which is why each copy is switched on
        // by itself below.
        SlotPrefab.SceneObject.SetActive(false);
        Clear();
        foreach (var row in DataManager.Need<CharacterData>().CharacterStatDetailList)
        {
            var slot = Utility.InstanceWithTemplate(SlotPrefab, Grid.Transform);
            slot.SceneObject.SetActive(true);
            slot.SetData(detailInfo, row);
            SlotList.Add(slot);
        }
        Grid.Reposition();
    }

    private void Clear()
    {
        foreach (var slot in SlotList)
        {
            // Hidden before it is destroyed, so the old slot is out of sight even if destruction
            // doesn't take effect at once.
            slot.SceneObject.SetActive(false);
            Destroy(slot.SceneObject);
        }
        SlotList.Clear();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (scrollView != null)
            scrollView.ResetPosition();
    }

    public override void OnClosed()
    {
        Clear();
        base.OnClosed();
    }

    public override void Sample()
    {
        var first = SampleAccount.Fill().CharacterInventory.All.First().UniqueId;
        Initialize(new CharacterDetailData([first], first, null, false));
    }
}

/// <summary>One group of values.</summary>
public sealed class UIStatDetailSlot : Behaviour
{
    [Bind] public Label[] StatName = [], StatValue = [];
    [Bind(Optional = true)] public Label[] StatCorrectionValue = [];
    [Bind(Optional = true)] public SceneObject[] TagDeco = [];

    public void SetData(CharacterDetailData detailInfo, CharacterStatsDetailExcel row)
    {
        // Null unless the state is HasCharacter; this null is what sends the lines below to
        // calculated stats.
        var owned = detailInfo.State == CharacterDetailDisplayState.HasCharacter ? detailInfo.CharObj : null;
        var shown = detailInfo.CharacterExcel;
        var level = detailInfo.IsShowMaxStat() ? ConstData.CommonData.AccountMaxLevel : 1;
        var stats = owned != null || shown.IsEmpty ? null
            : BattleEntityStatFactory.CreateCharacterStat(shown.Id, level, shown.DefaultStarGrade);
        // StatName sets the count, so StatValue needs at least as many labels. The table row may
        // be shorter: the labels past its end count as None and are blanked.
        for (var i = 0; i < StatName.Length; i++)
        {
            var type = i < row.DetailShowStatsLength ? row.DetailShowStats(i) : StatType.None;
            if (i < TagDeco.Length)
                TagDeco[i].SetActive(type != StatType.None);
            StatName[i].Text = "";
            StatValue[i].Text = "";
            if (type == StatType.None)
                continue;
            StatName[i].Text = UIService.GetCharacterStatTypeString(type);
            // The owned character comes first, then the calculated stats, then 0 when neither
            // exists.
            var value = owned?.CurrentStatValue(type) ?? stats?[type] ?? 0;
            var isTerrain = type is StatType.StreetBattleAdaptation or StatType.OutdoorBattleAdaptation or StatType.IndoorBattleAdaptation;
            var isPercent = i < row.IsStatsPercentLength && row.IsStatsPercent(i);
            // The percent sign is left off when the correction label beside it already holds text.
            var ending = i < StatCorrectionValue.Length && StatCorrectionValue[i].Text != "" ? "" : " %";
            // Terrain values print as the name of their enum member. Percent values are stored in
            // hundredths, so 1250 becomes "12.5 %", with a point in every language.
            StatValue[i].Text = isTerrain ? $"{(TerrainAdaptationStat)value}"
                : isPercent ? (value / 100f).ToString(CultureInfo.InvariantCulture) + ending : $"{value}";
        }
    }
}
