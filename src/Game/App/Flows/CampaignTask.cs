using System.Collections;

namespace Zorv.App;

/// <summary>The way through a strategy map. None can be played so far.</summary>
public abstract class CampaignTask
{
    public static CampaignTask? ActivatedTask { get; protected set; }

    /// <summary>The player's first turn has begun.</summary>
    public bool StartCampaign { get; protected set; }

    /// <summary>The server knows nothing of this map any more.</summary>
    public abstract void InvalidSaveData();

    /// <summary>Shows the map as the last answer left it.</summary>
    public abstract IEnumerator Co_RefreshSaveData();
}
