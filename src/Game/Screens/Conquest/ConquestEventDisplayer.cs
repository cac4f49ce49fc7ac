/*
 * Prepares and plays a list of display records and decides when the player has to be taken to
 * another map. `PrepareConquestDisplayInfos` needs a map that has synced its data, and has to run
 * before the land is shown, or the new state would be seen too early. `PlayConquestDisplayInfos`
 * then waits for each show in turn. When it ends with `NeedToChangeMap` set, the caller takes the
 * step and the reserved records before it calls `CacheClear`.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>
/// Shows what has changed on a conquest's land, one thing after the other. Preparation puts tiles back into the state before their change,
/// and each show then moves its own on. From the first one on that belongs to another map, all wait in `ReservedDisplayInfos` for that map.
/// </summary>
public sealed partial class ConquestEventDisplayer(UIConquest uiConquest)
{
    /// <summary>
    /// Steps count from 0, so -1 can't be mistaken for one.
    /// </summary>
    private const int NoStep = -1;

    /// <summary>Steps whose completion, by land or by boxes, is still to be shown.</summary>
    private readonly HashSet<int> tileCompleteCache = [], objectCompleteCache = [];

    /// <summary>Movements that wait for a later record of the same prop.</summary>
    private readonly HashSet<(int, string?)> propAnimationHoldCache = [];

    /// <summary>An erosion of single tiles was announced; its shows follow step by step.</summary>
    private bool erosionCache;

    /// <summary>
    /// Once set, the rest of the list is only sorted into kept and dropped, until `CacheClear`
    /// resets it.
    /// </summary>
    public bool NeedToChangeMap { get; private set; }

    public int StepToSwitch { get; private set; } = NoStep;

    public List<ConquestDisplayInfo> ReservedDisplayInfos { get; private set; } = [];

    private static ConquestContentObject Conquest => ZorvAccount.Instance.ConquestContentObject;

    private static ConquestData Data => DataManager.Need<ConquestData>();

    /// <summary>
    /// Only valid while the screen has a map, so code that has waited tests `uiConquest.Map` before
    /// it uses this.
    /// </summary>
    private ConquestTileMapVisual Map => uiConquest.Map!;

    /// <summary>
    /// Evaluated at each use, so it follows the account's current objects. A missing list counts as
    /// empty.
    /// </summary>
    private IEnumerable<ConquestErosionDB> Erosions =>
        (Conquest.ConquestObjectDBs ?? []).OfType<ConquestErosionDB>().Where(static erosion => erosion.IsAlive);

    public void CacheClear()
    {
        tileCompleteCache.Clear();
        objectCompleteCache.Clear();
        propAnimationHoldCache.Clear();
        erosionCache = false;
        NeedToChangeMap = false;
        StepToSwitch = NoStep;
        // A new list, not a cleared one: `ConquestNews` keeps the old list as its waiting records
        // just before this call, and clearing would empty that too.
        ReservedDisplayInfos = [];
        uiConquest.Map?.CacheClear();
    }

    // Preparation.

    /// <summary>The map shows what was prepared at its next sync.</summary>
    public void PrepareConquestDisplayInfos(List<ConquestDisplayInfo> infos)
    {
        // A record whose tile isn't on this map matches no case and leaves nothing behind. If it
        // is reserved, it is prepared when it is passed in again on its own map.
        foreach (var info in infos)
            switch (info.Type)
            {
                case ConquestDisplayType.TileConquered when Map.Find(info.TileUniqueId) is ConquestTileVisual tile:
                    // The data already counts the tile as conquered, so these values cover it up
                    // until `Reveal`: not taken, not owned, its unit still there.
                    tile.RefreshCache.IsConquested = false;
                    tile.RefreshCache.IsOwn = false;
                    tile.RefreshCache.Unit = tile.Data.Unit;
                    break;
                case ConquestDisplayType.TileUpgraded when Map.Find(info.TileUniqueId) is ConquestTileVisual tile:
                    // A tile that is level 3 in the data is drawn as level 2 until its show.
                    tile.RefreshCache.Level = tile.Data.Level - 1;
                    break;
                case ConquestDisplayType.UnexpectedEvent when Map.Find(info.TileUniqueId) is ConquestTileVisual tile:
                    tile.RefreshCache.HasThing = false;
                    break;
                case ConquestDisplayType.BossOpen when TileOfUnit(info.EntityId) is ConquestTileVisual tile:
                    tile.RefreshCache.IsUnitLocked = true;
                    break;
                case ConquestDisplayType.PropAnimationHoldAndPlay:
                    propAnimationHoldCache.Add(((int)info.EntityId, info.Parameter));
                    break;
                case ConquestDisplayType.StepComplete:
                    tileCompleteCache.Add((int)info.GetParameterAsLong());
                    break;
                case ConquestDisplayType.StepObjectComplete:
                    objectCompleteCache.Add((int)info.GetParameterAsLong());
                    break;
                case ConquestDisplayType.MassErosion:
                    PrepareErosion(Erosions.Where(erosion => erosion.ErosionId == info.GetParameterAsLong()));
                    break;
                case ConquestDisplayType.Erosion:
                    // The parameter is a creation date as text. Erosions of that date become one
                    // wave for each step: three tiles on step 1 and two on step 2 give two waves.
                    // They replace the saved list, and a `CheckTileErosion` record has to come
                    // later in `infos` to prepare them.
                    uiConquest.Flood.SaveWaves(Erosions.Where(erosion => IsIndividual(erosion)
                        && ConquestService.TextOf(erosion.CreateDate) == info.Parameter)
                        .Select(erosion => (uiConquest.StepOf(erosion.TileUniqueId), erosion.CreateDate)).Distinct());
                    break;
                case ConquestDisplayType.ErosionRemove when Map.Find(info.TileUniqueId) is ConquestTileVisual tile:
                    tile.RefreshCache.IsEroded = true;
                    tile.RefreshCache.IsOwn = false;
                    break;
                case ConquestDisplayType.CheckTileErosion:
                    // Waves on other maps are left alone, since their tiles can't be found here.
                    PrepareErosion(uiConquest.Flood.Waves.Where(entry => uiConquest.IsSameMap(entry.Step)).SelectMany(WaveOf));
                    break;
            }
    }

    private ConquestTileVisual? TileOfUnit(long entityId) =>
        Map.Data.conquestUnitList.Find(unit => unit.EntityId == entityId) is ConquestUnit unit ? Map.FindTile(unit.Location) : null;

    /// <summary>
    /// An erosion without a row in the data counts as not individual.
    /// </summary>
    private static bool IsIndividual(ConquestErosionDB erosion) =>
        Data.TryGetErosionExcel(erosion.ErosionId, out var row) && row.ErosionType == ConquestErosionType.IndividualErosion;

    /// <summary>All of one date that lie on that step.</summary>
    private IEnumerable<ConquestErosionDB> WaveOf(ConquestSaveData.ErosionToPlay entry) => Erosions.Where(erosion =>
        erosion.CreateDate == entry.CreateDate && uiConquest.StepOf(erosion.TileUniqueId) == entry.Step && IsIndividual(erosion));

    private void PrepareErosion(IEnumerable<ConquestErosionDB> erosions)
    {
        foreach (var erosion in erosions)
            if (Map.Find(erosion.TileUniqueId) is ConquestTileVisual tile)
            {
                tile.RefreshCache.IsEroded = false;
                tile.RefreshCache.IsOwn = tile.Data.IsConquested;
                // A fully conquered tile had no enemy before the erosion; any other is drawn with
                // its original unit.
                tile.RefreshCache.Unit = tile.Data.ConquestState == TileState.FullyConquested ? null : tile.Data.OriginalUnit;
            }
    }

    // Playback.

    public IEnumerator PlayConquestDisplayInfos(List<ConquestDisplayInfo> infos)
    {
        // The map is tested before each record, so playback stops when the screen loses it during
        // a show.
        for (var i = 0; i < infos.Count && uiConquest.Map != null; i++)
        {
            var info = infos[i];
            if (NeedToChangeMap)
            {
                // The other map finds its own anew.
                if (info.DisplayOnce || info.TriggerType is not (ConquestTriggerType.MapEnter or ConquestTriggerType.SyncState))
                    ReservedDisplayInfos.Add(info);
                continue;
            }
            var (change, step, keep) = GetNeedToChangeMapInfo(info);
            if (change)
            {
                NeedToChangeMap = true;
                StepToSwitch = step;
                // The record that forces the change wasn't played, so it leads the reserved list,
                // unless its case says otherwise.
                if (keep)
                    ReservedDisplayInfos.Add(info);
            }
            else if (info.Type is not (ConquestDisplayType.ShowConquestUI or ConquestDisplayType.ShowHexaUI) || i + 1 >= infos.Count
                || !GetNeedToChangeMapInfo(infos[i + 1]).Change)
            {
                // Showing the interface again is skipped when the very next record leads to
                // another map, so it doesn't come up just before the player leaves.
                yield return Play(info);
            }
        }
    }

    private (bool Change, int Step, bool Keep) GetNeedToChangeMapInfo(ConquestDisplayInfo info)
    {
        var told = (int)info.GetParameterAsLong();
        switch (info.Type)
        {
            case ConquestDisplayType.TileConquered or ConquestDisplayType.TileUpgraded or ConquestDisplayType.UnexpectedEvent
                or ConquestDisplayType.ErosionRemove when Map.Find(info.TileUniqueId) == null:
                return IfElsewhere(uiConquest.StepOf(info.TileUniqueId));
            // Asks for a change only while a completion of that step is pending. After the first
            // of two records has shown both, the second no longer matches and can't move the
            // player.
            case ConquestDisplayType.StepComplete or ConquestDisplayType.StepObjectComplete
                when tileCompleteCache.Contains(told) || objectCompleteCache.Contains(told):
            case ConquestDisplayType.StepOpen:
                return IfElsewhere(told);
            case ConquestDisplayType.MassErosion when Data.TryGetErosionExcel(told, out var erosion):
                return IfElsewhere((int)erosion.StepIndex);
            // Goes by the step after the boss's, because `CoPlayBossClear` ends there.
            case ConquestDisplayType.BossClear when told < uiConquest.MaxOpenedStep:
                return IfElsewhere(told + 1);
            // Needs an erosion announced in this run and no wave on the present map; if one lies
            // here, it is played first. The record isn't reserved, and the waves themselves stay
            // in the save data.
            case ConquestDisplayType.CheckTileErosion when erosionCache && uiConquest.Flood.Waves is { Count: > 0 } waiting
                && !waiting.Exists(entry => uiConquest.IsSameMap(entry.Step)):
                return IfElsewhere(waiting[0].Step) with { Keep = false };
            default:
                return default;
        }
    }

    /// <summary>A step that isn't there is no reason to leave.</summary>
    private (bool Change, int Step, bool Keep) IfElsewhere(int step) =>
        uiConquest.HasStep(step) && !uiConquest.IsSameMap(step) ? (true, step, true) : default;
}
