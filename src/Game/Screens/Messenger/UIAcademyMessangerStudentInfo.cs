/*
 * Shows a student's profile, and in a second panel what each rank of her bond brings. SetData
 * fills the profile from the student's object and switches between lists and their empty notices.
 * The rank button merely activates the second panel, whose OnEnable builds the rows, so
 * SelectedCharacter has to be set before that. RowsOf turns the rewards into flat lines, and the
 * unit at the end draws one line each.
 */
namespace Zorv.Screens;

/// <summary>A student's profile: what she says of herself, what her bond brings, and her other versions.</summary>
public sealed class UIAcademyMessangerStudentInfo : Behaviour
{
    [Bind] public UICharacterThumbnail thumbnail = null!;
    [Bind] public Label nameLabel = null!;
    [Bind] public Label statusLabel = null!;
    [Bind] public Label birthDayLabel = null!;
    [Bind] public SceneObject todayIsBirthDay = null!;
    [Bind] public Label favorRankLabel = null!;
    [Bind] public SceneObject statListRoot = null!;
    [Bind] public HeroStatTypeValueDisplay[] statDisplays = [];
    [Bind] public Grid grid = null!;
    [Bind] public SceneObject noFavorRankBonus = null!;
    [Bind] public SceneObject noBonusStudents = null!;
    [Bind] public ZorvButton favorRankInfoButton = null!;
    [Bind] public UICharacterThumbnail[] thumbnails = [];

    protected override void OnCreate() => favorRankInfoButton.onClick.Add(() =>
        GetComponentInParent<UIAcademyMessanger>()!.statList.SceneObject.SetActive(true));

    public void SetData(CharacterObject? student)
    {
        // Without a student the whole profile is hidden and its old contents stay.
        SceneObject.SetActive(student != null);
        if (student == null)
            return;
        // Brings BirthDayIsToday up to date, which is read further down.
        student.SetBirthDay();
        thumbnail.SetData(student);
        nameLabel.Text = student.Name;
        statusLabel.Text = student.StatusText;
        // The text holds a backslash and an n as two characters, which become a real line break
        // here.
        birthDayLabel.Text = DataManager.Need<CharacterData>().GetCharacterBirthDayString(student.UniqueId).Replace("\\n", "\n");
        todayIsBirthDay.SetActive(student.BirthDayIsToday);
        favorRankLabel.Text = $"{student.FavorRank}";
        SetStatList(student);
        SetPersonalityThumbnails(student);
    }

    private void SetStatList(CharacterObject student)
    {
        // No entry for this rank is treated like an empty one. Bonuses beyond the displays are not
        // shown, and displays left over are emptied.
        var bonus = DataManager.Need<FavorData>().GetCharacterFavorStat(student.UniqueId, student.FavorRank)?.ToList() ?? [];
        for (var i = 0; i < statDisplays.Length; i++)
        {
            if (i < bonus.Count)
                statDisplays[i].Set(bonus[i].Key, bonus[i].Value, "");
            else
                statDisplays[i].SetEmptyStat();
        }
        // Exactly one of the list and the notice is visible.
        statListRoot.SetActive(bonus.Count > 0);
        noFavorRankBonus.SetActive(bonus.Count == 0);
    }

    private void SetPersonalityThumbnails(CharacterObject student)
    {
        // The search by personality can return the student herself, who is no other version and is
        // left out.
        var others = ZorvAccount.Instance.CharacterInventory.GetCharactersByPersonality(student.PersonalityId)
            .Where(other => other != student).ToList();
        noBonusStudents.SetActive(others.Count == 0);
        grid.SceneObject.SetActive(others.Count > 0);
        for (var i = 0; i < thumbnails.Length; i++)
        {
            thumbnails[i].SceneObject.SetActive(i < others.Count);
            if (i < others.Count)
                thumbnails[i].SetData(others[i]);
        }
        // Follows the loop, so that the grid is arranged when the thumbnails are already shown or
        // hidden.
        grid.Reposition();
    }
}

/// <summary>`Order` counts the ranks that bring something; `Rank` is 0 on a rank's further lines.</summary>
public sealed record FavorRankStatInfo(int Order, long Rank, bool Applied, EquipmentOptionType Option, long Value);

/// <summary>What each rank of a bond brings.</summary>
public sealed class UIAcademyMessangerFavorRankStatList : Behaviour
{
    [Bind] public FavorRankStatRows rows = null!;
    [Bind] public ClipPlayer anim = null!;
    [Bind] public ZorvButton[] closeButtons = [];

    /// <summary>
    /// Read when the panel is enabled; changing it while the panel is open doesn't change the rows.
    /// Null gives an empty list.
    /// </summary>
    public CharacterObject? SelectedCharacter { get; set; }

    protected override void OnCreate()
    {
        foreach (var button in closeButtons)
            button.onClick.Add(OnClickClose);
    }

    protected override void OnEnable()
    {
        // The panel is reused, so the rows of the student shown before must go first.
        rows.ClearItems();
        rows.AddItems(SelectedCharacter is CharacterObject student ? RowsOf(student) : []);
        StartRoutine(Utility.Play(anim, anim.Clips[0].Name, false, null));
    }

    private static List<FavorRankStatInfo> RowsOf(CharacterObject student)
    {
        var rows = new List<FavorRankStatInfo>();
        var favor = DataManager.Need<FavorData>();
        var order = 0;
        foreach (var level in favor.LevelTable.Keys)
        {
            // Ranks without added stats are skipped before `order` rises, so they leave no hole in
            // the count.
            if (favor.FindLevelReward(student.UniqueId, level) is not { AddedStats.Count: > 0 } reward)
                continue;
            // Shown on the rank's first line only, as the loop sets it to 0 after that. If rank 5
            // brings two stats and rank 8 one, Order and Rank run (0, 5), (0, 0), (1, 8).
            var rank = level;
            foreach (var (option, value) in reward.AddedStats)
            {
                // A bonus applies from its own rank on: at bond rank 5 the lines of 5 are applied
                // and those of 8 are not.
                rows.Add(new(order, rank, student.FavorRank >= level, option, value));
                rank = 0;
            }
            // Raised once for each rank, not for each line, so lines of one rank share a shade.
            order++;
        }
        return rows;
    }

    public void OnClickClose() =>
        StartRoutine(Utility.ReverseNonTimeScale(anim, anim.Clips[0], () => SceneObject.SetActive(false)));
}

public sealed class FavorRankStatRows : ScrollViewController<FavorRankStatInfo>;

public sealed class UIAcademyMessangerFavorRankStatUnit : ScrollViewElement<FavorRankStatInfo>
{
    [Bind] public Label favorRank = null!;
    [Bind] public Label rankStat = null!;
    [Bind] public SceneObject bg = null!;
    public Color appliedColor = Styles.ParseColor("3E444A");
    public Color notAppliedColor = Styles.ParseColor("CBCCCD");

    public override void SetData(FavorRankStatInfo item)
    {
        var color = item.Applied ? appliedColor : notAppliedColor;
        // The 0 on a rank's further lines becomes an empty label, so the number stands once beside
        // its group.
        favorRank.Text = item.Rank < 1 ? "" : $"{item.Rank}";
        favorRank.Color = color;
        rankStat.Text = $"{UIService.GetEquipmentStatTypeString(item.Option)} +{HeroStatTypeValueDisplay.TextOf(item.Option, item.Value)}";
        rankStat.Color = color;
        // Every other rank gets the background: Order 0 has none, 1 has it, 2 has none.
        bg.SetActive(item.Order % 2 == 1);
    }
}
