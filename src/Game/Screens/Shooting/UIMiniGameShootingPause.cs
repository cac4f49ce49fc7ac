/*
 * Pauses the run while it is open and lists the upgrades the player holds. Opening pauses through
 * the manager and fills the icon slots; closing resumes. Cancel and X share the back key's
 * handler, while Retreat closes the screen and ends the run as not won.
 */
using Zorv.MinigameShooting;

namespace Zorv.Screens;

/// <summary>The run rests, and shows what the player has taken so far. The back key goes on with it.</summary>
public sealed class UIMiniGameShootingPause : UIBase
{
    [Bind] public ZorvButton ButtonRetreat = null!;
    [Bind] public ZorvButton ButtonCancel = null!;
    [Bind] public ZorvButton ButtonX = null!;
    [Bind] public UIGeasPacel[] GeasParcel = [];
    [Bind] public Grid GeasGrid = null!;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonRetreat.onClick.Add(OnClickRetreat);
        ButtonCancel.onClick.Add(OnBack);
        ButtonX.onClick.Set(OnBack);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        MGSManager.Instance.Pause(true);
        // Without a player the list is empty, and the slots are all hidden.
        Show([.. MGSManager.Instance.Player?.Geas.Values.Select(static geas => geas.Excel) ?? []]);
    }

    private void Show(IEnumerable<MiniGameShootingGeasExcel> taken)
    {
        // Hidden upgrades are filtered out before slots are given, so they leave no gaps: 5 taken
        // with 1 hidden fill the first 4 slots. Upgrades beyond the number of slots aren't shown.
        var rows = taken.Where(static row => !row.HideInPausePopup).ToArray();
        for (var i = 0; i < GeasParcel.Length; i++)
        {
            GeasParcel[i].SceneObject.SetActive(i < rows.Length);
            if (i < rows.Length)
                GeasParcel[i].Initialize(rows[i]);
        }
        // Comes after the slots are switched on or off, so the layout matches what is visible.
        GeasGrid.Reposition();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        // Resumes the run however the screen was closed, as long as the manager still exists.
        if (MGSManager.IsAlive)
            MGSManager.Instance.Pause(false);
    }

    /// <summary>Counts as lost.</summary>
    public void OnClickRetreat()
    {
        UIManager.Instance.Close(this);
        MGSManager.Instance.EndMiniGame(false);
    }

    public override void SampleLoading() => RunSample.Stand();

    public override void SampleOpened()
    {
        Show(MiniGameShootingData.Load().GetGeasExcelEnumerable().Take(5));
    }
}
