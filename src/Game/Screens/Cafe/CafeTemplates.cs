/*
 * Lists the room templates of the cafe and lets the player preview, itemise or apply them.
 * CafeTemplateList cuts the template ids into rows, an element spreads a row over its units, and
 * each unit opens popups for its own id. Applying asks first, then sends a request and puts the
 * answer into the account before the rest of the game is told. The counts compare a template's
 * pieces with the player's, and the preview steps through the templates in a ring.
 */
namespace Zorv.Screens;

/// <summary>Rooms that the game suggests.</summary>
public sealed class CafeTemplateList : ScrollViewController<long[]>
{
    private const int ColumnCount = 3;

    protected override void OnEnable()
    {
        // Filled anew at each enabling, or the rows would pile up. Seven templates give rows of 3,
        // 3 and 1.
        ClearItems();
        AddItems(DataManager.Need<CafeData>().TemplateExcels.Select(static template => template.FurnitureTemplateId).Chunk(ColumnCount));
        base.OnEnable();
    }
}

public sealed class CafeTemplateListElement : ScrollViewElement<long[]>
{
    [Bind] public CafeTemplateUnit[] units = [];

    public override void SetData(long[] item)
    {
        // The last row may be short; units without an id are hidden, as they could still show an
        // earlier row.
        for (var i = 0; i < units.Length; i++)
        {
            units[i].SceneObject.SetActive(i < item.Length);
            if (i < item.Length)
                units[i].SetData(item[i]);
        }
    }
}

public sealed class CafeTemplateUnit : Behaviour
{
    [Bind] public Label _templateName = null!;
    [Bind] public Label _furnitureCount = null!;
    [Bind] public Picture _templateTexture = null!;
    [Bind] public ZorvButton _furnitureListButton = null!;
    [Bind] public ZorvButton _previewButton = null!;
    [Bind] public ButtonActivator _applyButton = null!;

    private long templateId;

    protected override void OnCreate()
    {
        _furnitureListButton.onClick.Add(() =>
        {
            // A copy taken at the tap, as SetData may give this unit another template before the
            // popup is ready.
            var id = templateId;
            UIManager.Instance.OpenAsync<UIPopup_CafeTemplateElementList>(popup => popup.SetData(id));
        });
        _previewButton.onClick.Add(() =>
        {
            var id = templateId;
            UIManager.Instance.OpenAsync<UIPopup_CafeTemplatePreview>(popup => popup.SetData(id));
        });
        _applyButton.onClick.Add(OnClickApply);
    }

    public void SetData(long id)
    {
        templateId = id;
        if (!DataManager.Need<CafeData>().TryGetFurnitureTemplateExcel(id, out var template, out var elements))
            return;
        var usable = CafeInfoComponent.GetAppliableTemplateCount(elements, out _);
        _templateName.Text = DataManager.Need<LocalizeEtcData>().GetName(template.FunitureTemplateTitle);
        _furnitureCount.Text = $"{usable}/{elements!.Count()}";
        UIService.SetFurnitureParcelTexture(_templateTexture, template.ThumbnailImagePath);
        // One usable piece is enough: 12/20 can be applied, 0/20 cannot.
        _applyButton.IsActive = usable > 0;
    }

    private void OnClickApply()
    {
        var id = templateId;
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeOkCancel(
            ScreenLooks.Localize("UI_Cafe_FurnitureTemplate_ApplyPopup_Title"),
            ScreenLooks.Localize("UI_Cafe_FurnitureTemplate_ApplyPopup_Text",
                _templateName.Text), ScreenLooks.Localize("UI_Cafe_FurnitureTemplate_ApplyPopup_Apply"),
            ScreenLooks.Localize("UI_Cafe_FurnitureTemplate_ApplyPopup_Cancel"), () => Apply(id), null));
    }

    /// <summary>
    /// The account is synced first, so that those who hear the two messages find the new room in
    /// it. The preset popup closes last, and only on an answer.
    /// </summary>
    private static void Apply(long id) =>
        NetworkTaskManager.RequestCommon<CafeApplyTemplateRequest, CafeApplyTemplateResponse>(new() { TemplateId = id }, static answer =>
        {
            ZorvAccount.Instance.CafeInfo.SyncCafeInfo(answer.CafeDB, true);
            MessagingSystem.Instance.TriggerMessage(new CafeInfoSyncMessage());
            MessagingSystem.Instance.TriggerMessage(new CafeFurnitureDeployAllMessage());
            UIManager.Instance.Close<UIPopup_CafePreset>();
        });
}

/// <summary>What a template needs, and what of it the player has.</summary>
public sealed class UIPopup_CafeTemplateElementList : UIBase
{
    private const int ColumnCount = 5;

    [Bind] public CafePieceList pieceList = null!;
    [Bind] public Label countLabel = null!;

    public void SetData(long templateId)
    {
        // Emptied before the lookup, so an unknown id leaves a blank popup instead of the former
        // template's pieces.
        pieceList.ClearItems();
        countLabel.Text = "";
        if (!DataManager.Need<CafeData>().TryGetFurnitureTemplateExcel(templateId, out _, out var elements))
            return;
        var usable = CafeInfoComponent.GetAppliableTemplateCount(elements, out _);
        countLabel.Text = $"{usable}/{elements!.Count()}";
        // A kind that occurs three times becomes one entry with Wanted 3. With 3 owned it sorts as
        // 0, with 1 as 1, with none as 2, so complete kinds lead; equal ones keep the template's
        // order, as OrderBy is stable.
        pieceList.AddItems(elements!.GroupBy(static element => element.FurnitureId)
            .Select(static kind => (Id: kind.Key, Wanted: kind.Count(),
                Owned: ZorvAccount.Instance.FurnitureInventory.GetCountSum(kind.Key)))
            .OrderBy(static kind => kind.Owned >= kind.Wanted ? 0 : kind.Owned > 0 ? 1 : 2)
            .Select(static kind => new CafePiece(kind.Id, UIService.SetStackCountMaterialApplyTextColor(kind.Owned, kind.Wanted)))
            .Chunk(ColumnCount));
        pieceList.ResetScroll();
    }

    public override void Sample()
    {
        // The sample data must be there first, as SetData reads the inventory; First needs at
        // least one template.
        SampleCafe.Fill();
        SetData(DataManager.Need<CafeData>().TemplateExcels.First().FurnitureTemplateId);
    }
}

/// <summary>A template as a large picture; the others follow it in a ring.</summary>
public sealed class UIPopup_CafeTemplatePreview : UIBase
{
    [Bind] public Picture _texture = null!;
    [Bind] public Label _name = null!;
    [Bind] public ZorvButton _prev = null!;
    [Bind] public ZorvButton _next = null!;

    private List<FurnitureTemplateExcel> templates = [];
    private int shown;

    protected override void OnCreate()
    {
        base.OnCreate();
        _prev.onClick.Add(() => Show(shown - 1));
        _next.onClick.Add(() => Show(shown + 1));
    }

    public void SetData(long templateId)
    {
        // A copy, so that shown keeps pointing to the same template while the popup is open.
        templates = [.. DataManager.Need<CafeData>().TemplateExcels];
        Show(templates.FindIndex(template => template.FurnitureTemplateId == templateId));
    }

    private void Show(int index)
    {
        if (templates.Count == 0)
            return;
        // Adding Count keeps the remainder from going negative: with five templates -1 becomes 4
        // and 5 becomes 0. That covers one step beyond either end, which is as far as the buttons
        // go. The check above also prevents a remainder by zero.
        shown = (index + templates.Count) % templates.Count;
        UIService.SetFurnitureParcelTexture(_texture, templates[shown].ImagePath);
        _name.Text = DataManager.Need<LocalizeEtcData>().GetName(templates[shown].FunitureTemplateTitle);
    }

    public override void Sample()
    {
        SampleCafe.Fill();
        SetData(DataManager.Need<CafeData>().TemplateExcels.First().FurnitureTemplateId);
    }
}
