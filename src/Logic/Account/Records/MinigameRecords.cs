using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Zorv.Accounts;

/// <summary>A record that only its minigame reads; here it travels whole.</summary>
public abstract class MinigameRecord
{
    [JsonExtensionData] private readonly IDictionary<string, JToken> members = new Dictionary<string, JToken>();

    [JsonIgnore] public IDictionary<string, JToken> Members => members;
}

public class TBGBoardSaveDB : MinigameRecord;

public class TBGDiceRollResult : MinigameRecord;

public class TBGEncounterDB : MinigameRecord;

public class TBGPlayerDB : MinigameRecord;
