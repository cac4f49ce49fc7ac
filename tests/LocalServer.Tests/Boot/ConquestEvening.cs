using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>A player that goes onto a conquest's map.</summary>
public abstract class ConquestEvening : PlayerAtHome
{
    private protected static UIConquest Land => The<UIConquest>();

    /// <summary>The guide that comes by itself at the first visit is closed on the way, and the fog goes.</summary>
    private protected static bool IsIdle
    {
        get
        {
            if (UIManager.Instance.GetOpened<UIEventPlayGuide>() is { IsAnimationEnd: true } guide)
                guide.OnAndroidBackButton();
            return UIManager.Instance.IsOpened<UIConquest>() && Land.Map != null && UIManager.CanInputLayer.CanInput
                && !UIManager.Instance.IsOpened<UIEventPlayGuide>() && !ZorvAccount.Instance.ConquestContentObject.IsFirstEnter;
        }
    }

    /// <summary>Events are open, and there is a team that wins any fight.</summary>
    private protected static void Prepare(ServerCall call)
    {
        StandReadyFor(call, EchelonType.Conquest);
        call.Change(Books.Stages).Histories.AddRange(Enumerable.Range(1, 5).Select(stage => new CampaignStageHistoryDB
        {
            StageUniqueId = 1011100 + stage,
            ClearTurnRecord = 1,
            FirstClearRewardReceive = call.Now,
        }));
    }

    /// <summary>The map's first story was heard.</summary>
    private protected static void Hear(ServerCall call, long original) => call.Change(Books.Stories).Groups.Add(new()
    {
        ScenarioGroupUqniueId = original * 100,
        EventContentId = original,
        ScenarioType = (long)ScenarioContentType.EventContent,
    });

    /// <summary>Tiles that are wholly taken, by their holders.</summary>
    private protected static ConquestBook Give(ServerCall call, long land, params long[] units)
    {
        DataManager.Need<ConquestData>().TryGetAllConquestMapExcelData(land, out var steps);
        return call.Change(Books.Conquests)[land] = new()
        {
            Info = new() { AccountId = call.Account, EventContentId = land },
            Tiles = [.. steps!.Select(static step => step.ConquestTileMapName).Distinct()
                .SelectMany(static map => ConquestTileMap.Find(map)!.conquestUnitList)
                .Where(unit => units.Contains(unit.ConquestUnitId)).Select(unit => new ConquestTileDB
                {
                    EventContentId = land,
                    Difficulty = StageDifficulty.Normal,
                    TileUniqueId = unit.TileUniqueId,
                    TileState = TileState.FullyConquested,
                    Level = 1,
                    StarFlags = [true, true, true],
                })],
        };
    }

    /// <summary>From the formation through the battle and back to the map.</summary>
    private protected void Win(Action? celebrated = null)
    {
        Await(static () => Hears(Stands<UIFormation>), 60);
        The<UIFormation>().Tap("ActionButton");
        Await(Stands<UIVictory>, 120);
        Await(static () => The<UIVictory>().showResultButton.isColliderEnabled);
        celebrated?.Invoke();
        The<UIVictory>().Tap("showResultButton");
        Await(static () => Hears(static () => The<UIVictory>().confirmButton.SceneObject.ActiveInHierarchy), 60);
        The<UIVictory>().Tap("confirmButton");
        Await(static () => IsIdle, 60);
    }

    /// <summary>What is told before and after some fights is heard out, and answered.</summary>
    private static bool Hears(Func<bool> condition)
    {
        if (UIManager.Instance.Get<UIScenarioNew>() is not { IsStanding: true } story)
            return condition();
        if (story.selection.SceneObject.ActiveSelf)
            story.selection.GetComponentInChildren<UIScenarioSelectionElement>()!.OnSelect();
        else
            story.OnTouch();
        return false;
    }
}
