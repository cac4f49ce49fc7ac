/*
 * Lets the player pick a card background and hands the id to whoever opened the popup. The list
 * controller builds rows of ids and holds the one selection. A click on an owned unit changes that
 * selection and refreshes the rows, whose units then mark themselves by comparing ids. The caller
 * sets the current id and the callback through SetData, and only confirming invokes it.
 */
namespace Zorv.Screens;

/// <summary>The places that a card can show.</summary>
public sealed class UIPopup_IdCardBackground : UIBase
{
    [Bind] public UIIdCardBackgroundListController listController = null!;
    [Bind] public ZorvButton confirmButton = null!;

    private Action<long>? action;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnClickConfirm);
    }

    public void SetData(long currentSelected, Action<long> callback)
    {
        listController.SetData(currentSelected);
        action = callback;
    }

    public void OnClickConfirm()
    {
        // Called before going back, so the caller has the new id by the time it is shown again.
        // Without a callback the popup only closes.
        action?.Invoke(listController.CurrentSelected);
        OnBack();
    }

    public override void Sample()
    {
        UIIdCard.FillSample();
        SetData(5, static _ => { });
    }
}

/// <summary>One row of places; 0 stands for none.</summary>
public sealed record IdCardBackgroundListElementData(long[] Ids);

public sealed class UIIdCardBackgroundListController : ScrollViewController<IdCardBackgroundListElementData>
{
    /// <summary>
    /// Should not exceed the number of units in a row element, since ids beyond them would not be
    /// shown.
    /// </summary>
    [Authored] public int columnCount = 2;

    public long CurrentSelected { get; private set; }

    protected override void OnEnable()
    {
        base.OnEnable();
        var friends = ZorvAccount.Instance.FriendInfoObject;
        // Backgrounds not marked as visible in the collection are listed only once the player owns
        // them.
        var ids = (DataManager.Get<FriendData>()?.BackgroundExcels ?? []).Where(row => row.CollectionVisible || friends.AnyIdCard(row.Id))
            .Select(static row => row.Id);
        ClearItems();
        // Five ids in two columns give rows of 2, 2 and 1. Chunk throws on a size below 1, hence
        // the lower bound.
        AddItems(ids.Chunk(Math.Max(1, columnCount)).Select(static row => new IdCardBackgroundListElementData(row)));
        ResetScroll();
    }

    public void SetData(long currentId) => OnSelect(currentId);

    public void OnSelect(long id)
    {
        CurrentSelected = id;
        Refresh();
    }
}

public sealed class UIIdCardBackgroundListElement : ScrollViewElement<IdCardBackgroundListElementData>
{
    [Bind] public List<UIIdCardBackgroundListUnit> bgUnits = [];

    public override void SetData(IdCardBackgroundListElementData item)
    {
        // Row elements are reused, so units without an id get 0 and hide. A row of one id in an
        // element of two units leaves the second hidden.
        for (var i = 0; i < bgUnits.Count; i++)
            bgUnits[i].SetData(i < item.Ids.Length ? item.Ids[i] : 0, controller as UIIdCardBackgroundListController);
    }
}

/// <summary>One place. Only those that the player has can be chosen.</summary>
public sealed class UIIdCardBackgroundListUnit : Behaviour
{
    [Bind] public SceneObject selected = null!;
    [Bind] public Picture bgTexture = null!;
    [Bind(Optional = true)] public SceneObject? notOwned;
    [Bind(Optional = true)] public Label? nameLabel;
    [Bind] public ZorvButton onClick = null!;

    private UIIdCardBackgroundListController? list;

    public long Id { get; private set; }

    protected override void OnCreate() => onClick.onClick.Add(OnClick);

    private bool IsOwned => ZorvAccount.Instance.FriendInfoObject.AnyIdCard(Id);

    public void SetData(long id, UIIdCardBackgroundListController? controller)
    {
        Id = id;
        list = controller;
        SceneObject.SetActive(id != 0);
        // 0 is no background, so the lookups below are skipped.
        if (id == 0)
            return;
        bgTexture.Load(DataManager.Need<FriendData>().GetBgPath(id), "", null);
        Utility.SetActive(notOwned, !IsOwned);
        Utility.SetText(nameLabel, DataManager.Need<LocalizeEtcData>().GetName(ParcelType.IdCardBackground, id));
        selected.SetActive(controller != null && controller.CurrentSelected == id);
    }

    private void OnClick()
    {
        // Backgrounds that are not owned stay in view, but a click on them leaves the selection
        // alone.
        if (IsOwned && list != null)
            list.OnSelect(Id);
    }
}
