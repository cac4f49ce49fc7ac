/*
 * Shows the students as a scrolling list of tiles that can be filtered by squad and sorted.
 * OnOpened lets the populator load its units and then sets the tab; the tab's report leads to
 * Sort, where the populator builds the rows and the screen shows the sorting. A row goes to
 * UICharacterCollectionPopulatorUnit, which deals its students out to UICharacterCollectionUnit
 * tiles. Rule, order and squad filter live in the populator, not in the screen. A favourite is
 * noted there at the tap and sent when the screen closes.
 */
namespace Zorv.Screens;

/// <summary>All students: the owned ones, and below them those that may still come.</summary>
public sealed class UICharacterCollection : UISortedCollection
{
    [Bind] public SquadTypeTabController filterTab = null!;
    [Bind] public UICharacterCollectionPopulator populator = null!;

    public UICharacterCollectionPopulator Populator => populator;

    protected override IEnumerable<SortingRule> Rules => CharacterSortingService.CharacterCollectionSortingList;

    protected override (SortingRule Rule, SortingOrder Order) Sorting => (populator.SortingRule, populator.SortingOrder);

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        // Removing a handler that isn't there does nothing, so the pair leaves exactly one, even
        // if the screen opens again without having closed.
        filterTab.OnChanged -= OnFilterChanged;
        filterTab.OnChanged += OnFilterChanged;
        // A player that comes back finds the list where it was left.
        if (isBack && ZorvAccount.Instance.CharacterInventory.Count == populator.NumCharactersInCollection
            && populator.PieceTutorialCharacter == null)
        {
            // The number of students tells whether the old list still fits: with 40 counted at the
            // last Initialize and 41 in the inventory now, this is skipped and the list is built
            // anew.
            populator.RefreshUnits();
            return;
        }
        // Has to come before SetTab: it loads the saved squad type that is passed on there, and
        // the units that the following Sort filters. It builds no rows itself.
        populator.Initialize();
        filterTab.SetTab(populator.SquadType);
    }

    public override void OnClosed()
    {
        filterTab.OnChanged -= OnFilterChanged;
        // Favourites that aren't sent by now would be lost, as Initialize and RefreshUnits both
        // clear them.
        populator.ApplyFavorite();
        base.OnClosed();
    }

    public void OnFilterChanged(bool on, SquadType squadType)
    {
        // A tab that is switched off reports nothing worth showing, so the list is built for the
        // one that is switched on.
        if (on)
            Sort(populator.SortingRule, populator.SortingOrder, squadType);
    }

    /// <summary>
    /// Changing the rule or the order keeps the squad filter that is in force.
    /// </summary>
    public override void Sort(SortingRule rule, SortingOrder order) => Sort(rule, order, populator.SquadType);

    public void Sort(SortingRule rule, SortingOrder order, SquadType squadType)
    {
        populator.Sort(rule, order, squadType);
        ShowSorting(rule, order);
    }

    public override void Sample() => SampleAccount.Fill();
}

/// <summary>A row of the collection, and whether it begins the part of the students that aren't there.</summary>
public sealed record CollectionRow(IReadOnlyList<CollectionUnitObjectBase> Units, bool HasHeader, SortingRule Rule);

/// <summary>
/// Spreads one row over a fixed set of tiles. The layout has to bind at least as many tiles as the
/// populator puts into a row, which is six; students past the last tile wouldn't be shown.
/// </summary>
public sealed class UICharacterCollectionPopulatorUnit : ScrollViewElement<CollectionRow>
{
    [Bind] public Widget descriptionObject = null!;
    [Bind] public UICharacterCollectionUnit[] units = [];

    public override void SetData(CollectionRow row)
    {
        descriptionObject.SceneObject.SetActive(row.HasHeader);
        for (var i = 0; i < units.Length; i++)
        {
            // Set both ways, so an element that is given another row corrects itself: a row of 2
            // shows tiles 0 and 1 and hides the rest, and a full row brings them back.
            units[i].SceneObject.SetActive(i < row.Units.Count);
            if (i < row.Units.Count)
                units[i].SetData((UICharacterCollectionPopulator)controller!, row.Units[i], row.Rule);
        }
    }
}

/// <summary>One student of the collection. Below her portrait stands what the list is sorted by.</summary>
public sealed class UICharacterCollectionUnit : Behaviour
{
    /// <summary>
    /// Read with the index of skillLabel, so the layout may bind three labels at most; a fourth
    /// would reach past the end.
    /// </summary>
    private static readonly SkillSlot[] Shown = [SkillSlot.PublicSkill01, SkillSlot.Passive01, SkillSlot.ExtraPassive01];

    [Bind] public ZorvButton detailButton = null!, favoriteButton = null!;
    [Bind] public Sprite disableCover = null!, roleIcon = null!;
    [Bind] public Picture characterTexture = null!;
    [Bind] public Label nameLabel = null!, sortLabel = null!, roleLabel = null!, rankLabel = null!;
    [Bind] public SceneObject[] stars = [];
    [Bind]
    public SceneObject starGradeGrid = null!, redDot = null!, weaponMark = null!, roleGroup = null!, skillGroup = null!,
        heart = null!, favoriteOn = null!, favoriteOff = null!;
    [Bind] public Sprite rarity = null!;
    [Bind] public Label[] skillLabel = [];
    [Bind(Optional = true)] public SceneObject? obtainableMark;

    /// <summary>
    /// Belongs to the tile and outlives a call of SetData. The stars show until a rule comes that a
    /// tile can display.
    /// </summary>
    private SortingRule showRule = SortingRule.StarGrade;
    private CollectionUnitObjectBase? obj;
    private UICharacterCollectionPopulator? collectionPopulator;

    protected override void OnCreate()
    {
        // Both fields are read at the tap, so the tile opens the student that it holds by then.
        detailButton.onClick.Add(() => collectionPopulator!.OpenDetail(obj!.UniqueId));
        favoriteButton.onClick.Add(OnClickFavorite);
    }

    public void SetData(UICharacterCollectionPopulator populator, CollectionUnitObjectBase character, SortingRule rule)
    {
        collectionPopulator = populator;
        // Has to be set before SetSortingRule, which takes the student from this field.
        obj = character;
        UIService.SetCharacterCollectionTexture(characterTexture, character.TexturePath);
        nameLabel.Text = character.Name;
        // A grade of 3 lights the stars 0, 1 and 2.
        for (var i = 0; i < stars.Length; i++)
            stars[i].SetActive(i < character.StarGrade);
        UIService.SetCardRarityIconSprite(rarity, character.Rarity);
        rankLabel.Text = $"{character.FavorRank}";
        redDot.SetActive(character.IsRedDotOn);
        // The weapon list is asked by server id, and for owned students alone.
        weaponMark.SetActive(character.IsInCollection && ZorvAccount.Instance.WeaponListInfo.HasWeapon(character.ServerId));
        Utility.SetActive(disableCover, !character.IsInCollection);
        if (obtainableMark != null)
            obtainableMark.SetActive(character.IsCanGain);
        Utility.SetActive(favoriteButton, character.IsInCollection);
        ShowFavorite(character.IsFavorite);
        SetSortingRule(rule);
    }

    private void ShowFavorite(bool isOn)
    {
        favoriteOn.SetActive(isOn);
        favoriteOff.SetActive(!isOn);
    }

    private void OnClickFavorite()
    {
        if (obj is not CollectionUnitObjectBase character)
            return;
        // The unit is the same object that the populator keeps in its lists, so the choice is
        // still there when the row is drawn again. The server hears of it later, through
        // ApplyFavorite.
        character.IsFavorite = !character.IsFavorite;
        ShowFavorite(character.IsFavorite);
        collectionPopulator!.SetFavorite(character);
    }

    /// <summary>Names and times can't be seen on a tile, so it goes on showing what it showed.</summary>
    private void SetSortingRule(SortingRule rule)
    {
        // Sorted by Level and then by Name, a tile still shows the level. A new tile whose first
        // rule is Name shows the stars.
        if (rule is not (SortingRule.Name or SortingRule.GetTime or SortingRule.Favorite))
            showRule = rule;
        var character = obj!;
        starGradeGrid.SetActive(showRule == SortingRule.StarGrade);
        Utility.SetActive(rarity, showRule == SortingRule.Rarity);
        heart.SetActive(showRule == SortingRule.FavorLevel);
        roleGroup.SetActive(showRule == SortingRule.TacticRole);
        skillGroup.SetActive(showRule == SortingRule.SkillLevel);
        UIService.SetTacticRoleIcon(character.TacticRole, roleIcon);
        UIService.SetTacticRoleLabel(character.TacticRole, roleLabel);
        // A slot that is missing from SkillLevel gives the default value instead of an exception.
        for (var i = 0; i < skillLabel.Length; i++)
            skillLabel[i].Text = UIService.GetParcelLevelText(character.SkillLevel.GetValueOrDefault(Shown[i]));
        // Star grade, rarity, favor level, role and skill level have their own objects above, so
        // they end in the empty text, which hides the label. A new rule needs either an arm here
        // or such an object, or the tile shows nothing for it.
        var text = showRule switch
        {
            SortingRule.Level => UIService.GetParcelLevelText(character.Level),
            SortingRule.ExSkillLevel => UIService.GetParcelLevelText(character.ExSkillLevel),
            SortingRule.School => UIService.GetSchoolNameInCollection(character.School),
            SortingRule.StreetBattleAdaptation =>
                UIService.GetStreetAdaptationStatName((TerrainAdaptationStat)character.StreetBattleAdaptation),
            SortingRule.OutdoorBattleAdaptation =>
                UIService.GetOutdoorAdaptationStatName((TerrainAdaptationStat)character.OutdoorBattleAdaptation),
            SortingRule.IndoorBattleAdaptation =>
                UIService.GetIndoorAdaptationStatName((TerrainAdaptationStat)character.IndoorBattleAdaptation),
            SortingRule.ArmorType => UIService.GetArmorTypeName(character.ArmorType),
            SortingRule.BulletType => UIService.GetBulletTypeName(character.BulletType),
            SortingRule.WeaponType => $"{character.WeaponType}",
            SortingRule.AttackRange => $"{character.AttackRange}",
            _ => "",
        };
        sortLabel.Text = text;
        Utility.SetActive(sortLabel, text != "");
    }
}
