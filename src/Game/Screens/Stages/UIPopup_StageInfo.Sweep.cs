/*
 * Gives the stage popup a sweep count of zero and two sweep steps that do nothing.
 */
namespace Zorv.Screens;

public abstract partial class UIPopup_StageInfo
{
    private long SweepCount => 0;

    private void InitializeSweep()
    {
    }

    private void ShowSweep()
    {
    }
}
