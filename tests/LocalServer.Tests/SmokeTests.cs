/*
 * Passes when the tests run on .NET 10 or newer.
 */
namespace Zorv.LocalServer.Tests;

public class SmokeTests
{
    [Fact]
    public void Runs() => Assert.True(Environment.Version.Major >= 10);
}
