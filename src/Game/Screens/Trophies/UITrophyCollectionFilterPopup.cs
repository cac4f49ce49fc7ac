/*
 * Lets the player choose which trophy groups are listed and whether trophies not yet won are
 * included. The first opening makes one toggle for each group; each opening then sets them from
 * the save data. The toggle for all groups and the single ones drive each other through Follow,
 * which stops the echo. Nothing is saved until Confirm, which then refreshes the collection screen
 * if it exists.
 */
namespace Zorv.Screens;

/// <summary>Which groups of trophies are shown, and whether those that are still to be won are among them.</summary>
public sealed class UITrophyCollectionFilterPopup : UIBase
{
    [Bind] public ZorvToggle IncludeToggle = null!, AllGroupToggle = null!;

    /// <summary>The first is copied for as many groups as there are.</summary>
    [Bind] public ZorvToggle GroupToggle = null!;
    [Bind] public Grid Grid = null!;
    [Bind] public ZorvButton Confirm = null!;

    private readonly List<(long Group, ZorvToggle Toggle)> groupFilters = [];
    /// <summary>
    /// True while one toggle sets others, so that their reports are ignored.
    /// </summary>
    private bool isSetting;

    private static ClientSaveDataRepository Saves => ClientSaveDataRepository.Instance;

    protected override void OnCreate()
    {
        base.OnCreate();
        AllGroupToggle.OnChanged += (_, on) => Follow(() => groupFilters.ForEach(filter => filter.Toggle.Value = on));
        Confirm.onClick.Add(OnClickConfirm);
    }

    private void MakeGroups()
    {
        foreach (var group in DataManager.Need<CafeData>().TrophyCollectionExcels)
        {
            // The bound toggle serves the first group itself and is the template for the rest, so
            // three groups need two copies.
            var toggle = groupFilters.Count == 0 ? GroupToggle : Utility.InstanceWithTemplate(GroupToggle, Grid.Transform);
            toggle.GetComponentsInChildren<Label>(includeInactive: true)
                .ForEach(label => label.Text = DataManager.Need<LocalizeData>().GetText(group.LocalizeCodeId));
            // The toggle for all is on only if each group is on. Switching off one of three turns
            // it off, and the guard in Follow keeps that change from switching off the other two.
            toggle.OnChanged += (_, _) =>
                Follow(() => AllGroupToggle.Value = groupFilters.TrueForAll(static filter => filter.Toggle.Value));
            groupFilters.Add((group.GroupId, toggle));
        }
    }

    /// <summary>One toggle sets others, which report that, too.</summary>
    private void Follow(Action set)
    {
        if (isSetting)
            return;
        isSetting = true;
        set();
        isSetting = false;
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // The toggles outlive a closing, so they are made only once; making them again would
        // double them.
        if (groupFilters.Count == 0)
            MakeGroups();
        var saved = Saves.Get<RaidTrophyFilterSaveData1>();
        IncludeToggle.Value = saved.IncludeNotOwned;
        // The saved ids are the hidden groups, so a listed group is switched off. With no saved
        // list the comparison is null != true, and each group is on.
        groupFilters.ForEach(filter => filter.Toggle.Value = saved.GroupIds?.Contains(filter.Group) != true);
        Grid.Reposition();
    }

    /// <summary>Kept are the groups that are left out, so that new ones are seen.</summary>
    private void OnClickConfirm()
    {
        Saves.Save(new RaidTrophyFilterSaveData1
        {
            GroupIds = [.. groupFilters.Where(static filter => !filter.Toggle.Value).Select(static filter => filter.Group)],
            IncludeNotOwned = IncludeToggle.Value,
        });
        // Comes after the save because RefreshUI reads the saved filter.
        if (UIManager.Instance.Get<UITrophyCollection>() is UITrophyCollection collection && collection != null)
            collection.RefreshUI();
        OnBack();
    }

    public override void Sample() => SampleTrophies.Fill();
}
