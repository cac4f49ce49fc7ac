/*
 * Carries one tooltip from its data to its closing. A SetData call stores the info, its type and
 * the place to point at, and SetTarget lifts the tapped object in here, leaving a placeholder in
 * its old parent. Loading hides the views and, for a list of ways, asks the server for missing
 * histories; OnOpened then starts the view that fits the type, or closes the popup if a request
 * failed. Each way of closing puts the tapped object back first, and whether target is still set
 * tells OnClosed who did the closing.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Ui;

/// <summary>
/// Tells what a thing is, and where it comes from. What was tapped comes into the popup, in front of its cover, until the popup closes.
/// Callers get the popup, call one `SetData`, and open it with `SetTarget` before it is shown.
/// </summary>
public sealed partial class UIPopup_Tooltip : UIBase
{
    /// <summary>
    /// View maps each of these but None and Max to a view. A type it doesn't map opens the popup
    /// without a tooltip, so a new value needs its line there, and its view in the list of
    /// Co_Loading.
    /// </summary>
    public enum TooltipType
    {
        None = 0,
        Description = 1,
        Parcel = 2,
        ParcelCannotUseShortcut = 3,
        ShortcutOnly = 4,
        Stat = 5,
        Max = 6,
        SkillInfo = 7,
    }

    private static ParcelTooltipDataRepository? repository;

    [Bind] public ZorvButton closeButton = null!;
    [Bind] public UIDescriptionTooltip descTooltip = null!;
    [Bind] public UIParcelTooltip parcelTooltip = null!;
    [Bind] public UIParcelTooltip_CannotUseShortcut parcelTooltip_CannotUseShortcut = null!;
    [Bind] public UIShortcutTooltip shortcutTooltip = null!;
    [Bind] public UIParcelStatTooltip statTooltip = null!;
    [Bind] public UISkillInfoTooltip skillInfoTooltip = null!;

    /// <summary>
    /// Set this and tooltipInfo together: a view built on UITooltipBase casts the info to its own
    /// type and throws if the two don't match.
    /// </summary>
    private TooltipType tooltipType;
    private TooltipInfoBase? tooltipInfo;
    /// <summary>
    /// Both are null while nothing is lifted. The index and edges below mean something only while
    /// these are set.
    /// </summary>
    private Transform? target, targetParent;
    private int siblingIndex;
    private Edges targetEdges;
    /// <summary>
    /// Whether all requests of the present loading succeeded.
    /// </summary>
    private bool pass = true;
    private ParcelKeyPair targetParcel;
    private long targetCount;
    /// <summary>
    /// The middle of the tapped thing in world space; extent beside it is half its size in the
    /// widget's own units.
    /// </summary>
    private Vector3 worldCenter;
    private Vector2 extent;
    /// <summary>
    /// An empty object that stands in the old parent for what was lifted and follows that parent's
    /// moves. Made once, and kept under this popup between uses.
    /// </summary>
    private SceneObject? swappingObject;

    private Behaviour? View => tooltipType switch
    {
        TooltipType.Description => descTooltip,
        TooltipType.Parcel => parcelTooltip,
        TooltipType.ParcelCannotUseShortcut => parcelTooltip_CannotUseShortcut,
        TooltipType.ShortcutOnly => shortcutTooltip,
        TooltipType.Stat => statTooltip,
        TooltipType.SkillInfo => skillInfoTooltip,
        _ => null,
    };

    public void SetData(ParcelKeyPair parcelKeyPair, Widget widget, AssetObjectBase assetObjectBase, long wantedCount)
    {
        targetParcel = parcelKeyPair;
        targetCount = wantedCount;
        PointAt(widget);
        tooltipInfo = new StatParcelTooltipInfo(parcelKeyPair, assetObjectBase);
        tooltipType = TooltipType.Stat;
    }

    public void SetData(SkillInfoTooltipInfo info, Widget widget, int tooltipWidth) =>
        SetData(info, CenterOf(widget), SizeOf(widget) / 2, tooltipWidth);

    /// <summary>
    /// The label's width is set here, before the view is shown, because the frame can be measured
    /// only after the text has its width. The target fields stay as they were; this path builds no
    /// openers.
    /// </summary>
    public void SetData(SkillInfoTooltipInfo info, Vector3 center, Vector2 halfSize, int tooltipWidth)
    {
        worldCenter = center;
        extent = halfSize;
        tooltipInfo = info;
        tooltipType = TooltipType.SkillInfo;
        skillInfoTooltip.SetLabelWidth(tooltipWidth);
    }

    /// <summary>What a sign means.</summary>
    public void SetData(string name, string description, Widget widget)
    {
        targetParcel = ParcelKeyPair.Empty;
        targetCount = 0;
        PointAt(widget);
        tooltipInfo = new DescTooltipInfo(name, description, ParcelKeyPair.Empty);
        tooltipType = TooltipType.Description;
    }

    /// <summary>
    /// Keeps half the size, so a widget of 200 by 80 gives an extent of 100 by 40.
    /// </summary>
    private void PointAt(Widget widget) => (worldCenter, extent) = (CenterOf(widget), SizeOf(widget) / 2);

    /// <summary>
    /// Takes the middle of the widget's box and not its transform's position, which differ when the
    /// box isn't centred on its origin.
    /// </summary>
    private static Vector3 CenterOf(Widget widget) => widget.Transform.ToWorld(new Vector3(widget.LocalBox.Center, 0));

    private static Vector2 SizeOf(Widget widget) => new(widget.Width, widget.Height);

    // The screen.

    protected override void OnCreate()
    {
        base.OnCreate();
        closeButton.onClick.Add(new EventCall(OnClickClose));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        GraphicsManager.Instance.OnScreenResolutionChanged += FollowScreen;
    }

    protected override void OnDisable()
    {
        GraphicsManager.Instance.OnScreenResolutionChanged -= FollowScreen;
        base.OnDisable();
    }

    /// <summary>
    /// Turns off the views so that only the one started in OnOpened shows, and resets pass so that
    /// only requests of this loading can clear it. Histories are fetched before the popup opens, as
    /// the views are filled right afterwards.
    /// </summary>
    public override IEnumerator Co_Loading()
    {
        foreach (var view in new Behaviour[] { descTooltip, parcelTooltip, parcelTooltip_CannotUseShortcut, shortcutTooltip, statTooltip,
            skillInfoTooltip })
            view.SceneObject.SetActive(false);
        pass = true;
        // Ways to stages tell the stars that were earned there.
        if (tooltipInfo is ShortcutTooltipInfo shortcuts)
            yield return CoFetchHistories(shortcuts);
        yield return base.Co_Loading();
    }

    /// <summary>
    /// Asks only for content that is open to the account and not yet in step. Week and school
    /// dungeons are asked for whatever the ways are, events only if a way leads to one of their
    /// stages.
    /// </summary>
    private IEnumerator CoFetchHistories(ShortcutTooltipInfo shortcuts)
    {
        var conditions = ZorvAccount.Instance.OpenCondition;
        if (conditions.IsAvailable(OpenConditionContent.WeekDungeon) && TaskManager.Instance.GetOrAddTask<WeekDungeonTask>().NeedToSync)
            yield return CoAsk(new WeekDungeonListNetworkTask());
        if (conditions.IsAvailable(OpenConditionContent.SchoolDungeon) && TaskManager.Instance.GetOrAddTask<SchoolDungeonTask>().NeedToSync)
            yield return CoAsk(new SchoolDungeonListNetworkTask());
        var events = DataManager.Need<EventContentData>();
        // Goes from stage to event, with 0 for a stage that isn't known, and keeps each event once
        // if it has a stage season, is open and isn't held yet. ToArray settles the list before
        // the first request, so the filter doesn't run again between answers.
        var unknown = shortcuts.Shortcuts.OfType<EventStageUIOpener>()
            .Select(opener => events.TryGetStageInfo(opener.UniqueId, out var stage) ? stage.EventContentId : 0)
            .Distinct().Where(id => events.TryGetSeasonInfo(id, EventContentType.Stage, out var season)
                && conditions.IsAvailable(season.OpenConditionContent)
                && !ZorvAccount.Instance.EventContentInfo.Contains(id)).ToArray();
        foreach (var id in unknown)
            yield return CoAsk(new EventContentAdventureListNetworkTask { EventContentId = id });
    }

    private IEnumerator CoAsk(AbstractNetworkTask task)
    {
        yield return NetworkTaskManager.Request(task);
        // One failure is enough to keep pass false, whatever the later requests bring.
        pass &= task.Outcome == TaskState.Success;
    }

    /// <summary>
    /// After a failed request the popup closes itself and no view is started, though the base still
    /// gets its call.
    /// </summary>
    public override void OnOpened(bool isBack)
    {
        if (!pass)
            OnClickClose();
        base.OnOpened(isBack);
        if (pass && View is ITooltipView view && tooltipInfo != null)
            StartRoutine(view.CoSetData(tooltipInfo, worldCenter, extent));
    }

    public override void OnBack() => OnClickClose();

    /// <summary>
    /// Puts the tapped object back before closing. That clears target, so OnClosed sees that the
    /// popup closed itself and leaves the screen below alone.
    /// </summary>
    private void OnClickClose()
    {
        SetTargetParentBack();
        UIManager.Instance.Close(this);
        if (TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true } tutorial)
            tutorial.UIPopupTooltipTutorialNext();
    }

    /// <summary>Closed by somebody else, it takes the screen of what was tapped along, unless the way back leads through that.</summary>
    public override void OnClosed()
    {
        // A target that is still set means that the closing didn't come through OnClickClose.
        if (target is Transform lifted && lifted.Alive())
        {
            // Must come before the search for the owner: while the object is in here, its parents
            // lead to this popup and not to its own screen.
            SetTargetParentBack();
            if (lifted.GetComponentInParent<UIBase>() is UIBase owner && !UIManager.Instance.UIStack.Contains(owner))
                UIManager.Instance.Close(owner);
        }
        base.OnClosed();
    }

    // What was tapped.

    public void SetTarget(Transform tapped)
    {
        // The fields hold one object only, so an earlier one has to go home before they are
        // overwritten.
        SetTargetParentBack();
        // Over an upright screen this one is larger, as soon as it is open: what is taken in here must find it so.
        UIManager.Instance.ShapeInterface();
        if (tapped.GetComponentInParent<ScrollView>() is { ActiveAndEnabled: true } list)
            list.DisableSpring();
        // Off while its parent and edges change and on again at the end, so it isn't active in a
        // half-moved state. The way back does the same.
        tapped.SceneObject.SetActive(false);
        target = tapped;
        // Parent, index and position are read before SetParent, after which they would tell of
        // this popup.
        targetParent = tapped.Parent;
        siblingIndex = tapped.SiblingIndex;
        swappingObject ??= new SceneObject("SwappingObject");
        swappingObject.Transform.SetParent(targetParent);
        swappingObject.Transform.Position = tapped.Position;
        // What was tapped stays where it is, not where its edges would take it in here.
        if (tapped.GetComponent<LayoutRect>() is LayoutRect rect)
        {
            targetEdges = rect.Edges;
            rect.Edges = default;
        }
        tapped.SetParent(Transform);
        tapped.SceneObject.SetActive(true);
    }

    /// <summary>
    /// Can be called more than once: the fields are cleared first, so a second call finds no target
    /// and returns.
    /// </summary>
    private void SetTargetParentBack()
    {
        var tapped = target;
        target = null;
        var parent = targetParent;
        targetParent = null;
        // Its screen may be gone.
        if (tapped == null || parent == null)
            return;
        tapped.SceneObject.SetActive(false);
        tapped.SetParent(parent);
        tapped.SiblingIndex = siblingIndex;
        if (swappingObject != null)
        {
            // Takes the placeholder's position rather than a stored one, since the old parent may
            // have moved meanwhile. The placeholder then waits under the popup for the next
            // target.
            tapped.Position = swappingObject.Transform.Position;
            swappingObject.Transform.SetParent(Transform);
        }
        if (tapped.GetComponent<LayoutRect>() is LayoutRect rect)
            rect.Edges = targetEdges;
        tapped.SceneObject.SetActive(true);
        // Found through the parents, so it can be looked up only after the object is home.
        // SetTarget stopped this list's spring, so the list is brought back within its bounds
        // here.
        if (tapped.GetComponentInParent<ScrollView>() is { ActiveAndEnabled: true } list)
            list.RestrictWithinBounds(false);
    }

    private void FollowScreen()
    {
        if (SceneObject.ActiveInHierarchy)
            StartRoutine(CoCheckScreenResolutionChanged());
    }

    /// <summary>
    /// Waits for the end of the frame so that the layout can settle at the new size. If the
    /// placeholder has moved by then, the tapped object follows it and the tooltip is placed anew
    /// with the same extent; otherwise nothing happens.
    /// </summary>
    private IEnumerator CoCheckScreenResolutionChanged()
    {
        yield return WaitEndOfFrame.Instance;
        if (target == null || swappingObject == null || swappingObject.Transform.Position == target.Position)
            yield break;
        target.Position = swappingObject.Transform.Position;
        worldCenter = target.Position;
        (View as ITooltipView)?.RefreshPosition(worldCenter, extent);
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        // The button only serves as a widget to point at: the centre and extent taken from it are
        // replaced below by the origin and a square of 220.
        SetData(new ParcelKeyPair(ParcelType.Item, 10), closeButton.GetComponent<Widget>()!, true, 0);
        worldCenter = Vector3.Zero;
        extent = new Vector2(110, 110);
    }
}
