/*
 * Shows the defending team and lets the player change its ground or go on to edit its members. A
 * new ground is written straight into the account's own defence record and only marked as changed;
 * the server hears of it when the popup is left, by OnBack or by the way to the formation screen.
 * The map popup hands its choice back through ChangeMap.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The team that defends the player's place, and its ground.</summary>
public sealed class UIPopup_ArenaFormation : UIBase
{
    [Bind] public ZorvButton echelonButton = null!, mapButton = null!, confirmButton = null!;
    [Bind] public UIArenaSetting uiArenaSetting = null!;

    /// <summary>The server doesn't know the new ground yet.</summary>
    private bool settingChanged;

    private static ArenaObject Arena => ZorvAccount.Instance.ArenaObject;

    private static ArenaTeamSettingDB arenaTeamSettingDB => Arena.DefenseUserDB.TeamSettingDB;

    private static long CurrentRank => Arena.Rank;

    protected override void OnCreate()
    {
        base.OnCreate();
        echelonButton.onClick.Add(OnClickEchelon);
        mapButton.onClick.Add(static () =>
            UIManager.Instance.OpenAsync<UIPopup_ArenaMapSelect>(static popup => popup.SetData(arenaTeamSettingDB.MapId, CurrentRank)));
        confirmButton.onClick.Add(OnBack);
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        // Refresh waits until this request has ended, so that the team is drawn after the list was
        // asked for, not before.
        yield return NetworkTaskManager.Request(new EchelonListNetworkTask());
        Refresh();
    }

    /// <summary>A place that has lost its ground gets the first one that is open there.</summary>
    public override void Refresh()
    {
        base.Refresh();
        uiArenaSetting.SetCharacters(Arena.DefenseUserDB, false);
        var arena = DataManager.Need<ArenaData>();
        // A ground found in the table is just drawn. An unknown one is replaced through ChangeMap,
        // which also marks it for sending. If no ground is open at this rank either, the map
        // display is left as it was.
        if (arena.TryGetArenaMapExcel(arenaTeamSettingDB.MapId, out _))
            uiArenaSetting.SetMap(arenaTeamSettingDB.MapId, false, CurrentRank);
        else if (arena.TryGetAvailableArenaMap(CurrentRank, out var open))
            ChangeMap(open.UniqueId);
    }

    internal void ChangeMap(long mapId)
    {
        settingChanged = true;
        arenaTeamSettingDB.MapId = mapId;
        uiArenaSetting.SetMap(mapId, false, CurrentRank);
    }

    /// <summary>The lobby opens this popup again when the player comes back.</summary>
    private void OnClickEchelon()
    {
        // This way out uses Close instead of OnBack, so the ground has to be sent here.
        SendMap();
        if (UIManager.Instance.GetOpened<UIArena>() is UIArena lobby)
            lobby.DefenseFormationPopup = this;
        var map = DataManager.Need<ArenaData>().GetArenaMapExcel(arenaTeamSettingDB.MapId);
        // An empty row has no ground to look up, so the formation then gets Street as its
        // topography.
        var topography = map.IsEmpty ? StageTopography.Street : DataManager.Need<GroundData>().Get(map.GroundId).StageTopography;
        UIManager.Instance.OpenAsync<UIFormation>(formation =>
        {
            formation.Init(UIFormation.From.ArenaDefense, -1, null, topography, null, -1, false);
            UIManager.Instance.Close<UIPopup_ArenaFormation>();
        });
    }

    private void SendMap()
    {
        if (settingChanged)
            NetworkTaskManager.Send(new ArenaSettingChangeNetworkTask { Req = new() { MapId = arenaTeamSettingDB.MapId } });
        // Clearing the mark keeps a second way out from sending the same ground again. The reply
        // isn't waited for.
        settingChanged = false;
    }

    /// <summary>Every way out sends the ground, the back key's, too.</summary>
    public override void OnBack()
    {
        SendMap();
        base.OnBack();
        if (UIManager.Instance.GetOpened<UIArena>() is UIArena lobby)
            lobby.AutoRefresh = true;
    }

    public override void Sample() => ArenaSamples.Fill();

    public override void SampleOpened() => Refresh();
}
