/*
 * Shows the team's side of the board: the students, their hearts, the items they carry and the
 * effects at work. The Refresh methods read TBGTask.SaveDB anew and only paint; taps on an item or
 * on the revive button go out as requests through TBGTask.ActivatedTask. The portraits need
 * Initialize first, since their Refresh only updates who rests. Item and buff slots share
 * BoardPictures, which also hides a slot that has no picture.
 */
namespace Zorv.Minigames;

public sealed class UITBGCharacterInfo : Behaviour
{
    [Bind] public Picture Portrait = null!;
    [Bind] public SceneObject LeaderIcon = null!, DisableObject = null!;

    public void Initialize(CharacterExcel row, bool isLeader)
    {
        SceneObject.SetActive(true);
        UIService.SetCharacterParcelTexture(Portrait, row.TextureDir, small: true);
        LeaderIcon.SetActive(isLeader);
        DisableObject.SetActive(false);
    }

    /// <summary>All rest together.</summary>
    public void Refresh() => DisableObject.SetActive(TBGTask.SaveDB.Player.IsDead);

    public void Hide() => SceneObject.SetActive(false);
}

/// <summary>The four students whose dice are rolled.</summary>
public sealed class UITBGEchelonInfo : Behaviour
{
    [Bind] public List<UITBGCharacterInfo> CharacterInfos = [];

    public void Initialize()
    {
        var ids = TBGTask.ActivatedTask!.SeasonInfo?.EchelonSlotCharacterIds ?? [];
        // A slot beyond the season's list, or with an id the character table doesn't know, is
        // hidden, so no portrait keeps an earlier student.
        for (var i = 0; i < CharacterInfos.Count; i++)
            if (i < ids.Count && DataManager.Need<CharacterData>().TryGetCharacterExcel(ids[i], out var row))
                CharacterInfos[i].Initialize(row, ids[i] == TBGTask.ActivatedTask.ThemaInfo?.ThemaLeaderId);
            else
                CharacterInfos[i].Hide();
    }

    public void Refresh()
    {
        // Hidden portraits are refreshed too; that is harmless, as only DisableObject changes and
        // the portrait's own object stays off.
        foreach (var info in CharacterInfos)
            info.Refresh();
    }
}

/// <summary>Hearts, and the way back up when all are gone. More than fit side by side stand closer.</summary>
public sealed class UITBGPlayerHealth : Behaviour
{
    [Bind] public Label CurrentHealthLabel = null!, MaxHealthLabel = null!;
    [Bind] public Sprite BigHeart = null!;
    [Bind] public List<SceneObject> Hearts = [], BGs = [];
    [Bind] public Grid HeartGrid = null!, BGGrid = null!;
    [Bind] public SceneObject ReviveButtonObject = null!;
    [Bind] public ZorvButton ReviveButton = null!;
    [Bind] public Sprite RevivePriceIcon = null!;
    [Bind] public Label RevivePrice = null!;

    private float defaultCellWidth;
    private int defaultCellCount;

    protected override void OnCreate()
    {
        // The laid-out width must be read before the first SetHealth, which overwrites
        // HeartGrid.Cell. Later widths are worked out from this one, so they don't shrink further
        // with each refresh.
        defaultCellWidth = HeartGrid.Cell.X;
        defaultCellCount = Hearts.Count;
        ReviveButton.onClick.Add(static () => TBGTask.ActivatedTask!.RequestRessurrect());
    }

    public void Refresh()
    {
        var player = TBGTask.SaveDB.Player;
        SetHealth(player.HitPoint, player.MaxHitPoint);
        SetReviveButton(player.HitPoint);
    }

    /// <summary>The first heart is the big one beside the row.</summary>
    public void SetHealth(int current, int max)
    {
        CurrentHealthLabel.Text = $"{current}";
        MaxHealthLabel.Text = $"{max}";
        BigHeart.SceneObject.SetActive(current > 0);
        // With 5 cells of width 40, a max of 6 keeps 40, while 11 gives 40 * 5 / 10 = 20. The
        // width comes from max, not current, and serves both grids, so losing a heart doesn't move
        // the others. The divisor can't be 0, as this branch needs a max above the cell count plus
        // one.
        var width = max > defaultCellCount + 1 ? defaultCellWidth * defaultCellCount / (max - 1) : defaultCellWidth;
        Lay(HeartGrid, Hearts, current);
        Lay(BGGrid, BGs, max);

        void Lay(Grid grid, List<SceneObject> cells, int count)
        {
            // Entry 0 is left as it is because BigHeart stands for the first heart: a count of 3
            // turns on entries 1 and 2. A count above the list's length turns on no more than the
            // list has.
            for (var i = 1; i < cells.Count; i++)
                cells[i].SetActive(i < count);
            grid.Cell = grid.Cell with { X = width };
            grid.Reposition();
        }
    }

    public void SetReviveButton(int currentHealth)
    {
        // The button is switched before the price is looked up, so it still appears when the
        // season has no cost; icon and amount then keep what they showed.
        ReviveButtonObject.SetActive(currentHealth < 1);
        if (TBGTask.ActivatedTask?.SeasonInfo?.EchelonRevivalCost is not ParcelInfo price)
            return;
        UIService.SetParcelInfoCostSprite(RevivePriceIcon, price);
        RevivePrice.Text = $"{price.Amount}";
    }
}

/// <summary>What the team carries, and what works on it.</summary>
public sealed class UITBGItemInfo : Behaviour
{
    [Bind] public UITBGItemSlot[] ItemSlots = [];
    [Bind] public UITBGBuffSlot[] BuffSlots = [];

    public void Refresh()
    {
        var player = TBGTask.SaveDB.Player;
        var slots = player.ItemSlots ?? [];
        for (var i = 0; i < ItemSlots.Length; i++)
        {
            var item = slots.ElementAtOrDefault(i);
            // An empty place and an item missing from the table both become null, which empties
            // the slot. The position is passed on as well, because RequestUseItem needs it beside
            // the item's id.
            ItemSlots[i].SetData(item != null && DataManager.Need<MiniGameTableBoardData>().TryGetItemInfo(item.UniqueId, out var info) ? info : null, i);
        }
        // Effects beyond the last slot are not shown; slots beyond the last effect get null and
        // are hidden.
        for (var i = 0; i < BuffSlots.Length; i++)
            BuffSlots[i].SetData(player.ItemEffects.ElementAtOrDefault(i));
    }
}

/// <summary>A tap uses the thing at once; a long one tells what it does.</summary>
public sealed class UITBGItemSlot : Behaviour
{
    [Bind] public ZorvButton Button = null!;
    [Bind] public Picture Icon = null!;

    private TBGItemInfo? itemInfo;
    private int index;

    protected override void OnCreate()
    {
        Button.onClick.Add(OnClickItem);
        Button.onLongPress.Add(Explain);
    }

    public void SetData(TBGItemInfo? item, int slot)
    {
        itemInfo = item;
        index = slot;
        BoardPictures.Show(Icon, SceneObject, item?.Icon);
    }

    private void OnClickItem()
    {
        if (itemInfo != null)
            TBGTask.ActivatedTask!.RequestUseItem(index, itemInfo.UniqueId);
    }

    private void Explain()
    {
        if (itemInfo is not TBGItemInfo item)
            return;
        var texts = DataManager.Need<LocalizeEtcData>();
        var key = XXHashService.CalculateHash(item.LocalizeEtcId);
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.Initialize($"{texts.GetName(key)}\n{texts.GetDescription(key)}", null));
    }
}

public sealed class UITBGBuffSlot : Behaviour
{
    [Bind] public Picture Icon = null!;
    [Bind] public SceneObject CountObject = null!;
    [Bind] public Label CountLabel = null!;

    public void SetData(TBGItemEffectDB? effect)
    {
        if (effect != null)
        {
            // A permanent effect has no countdown to show. Without an effect the counter is left
            // alone, as Show then hides the whole slot.
            CountObject.SetActive(effect.EffectType != TBGItemEffectType.PermanentContinuity);
            CountLabel.Text = $"{effect.RemainEncounterCounter}";
        }
        BoardPictures.Show(Icon, SceneObject, effect?.ItemInfo?.Icon);
    }
}

/// <summary>Pictures that arrive late: the one that was asked for last counts.</summary>
internal static class BoardPictures
{
    public static void Show(Picture picture, SceneObject holder, string? path)
    {
        // The holder is switched on before the picture is asked for. Without a path the old
        // texture is dropped, so a slot filled again later doesn't start out with it.
        holder.SetActive(!string.IsNullOrEmpty(path));
        if (string.IsNullOrEmpty(path))
            picture.Texture = null;
        else
            UIService.SetUITexture(picture, path, "");
    }
}
