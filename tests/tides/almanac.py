"""Rise and set of sun and moon by another almanac. Reads lines "day zone latitude longitude" (days since
2000, seconds, degrees) and answers each with the hours of sunrise, sunset, moonrise and moonset since
the beginning of the local day, -1 for none, and the lit part of the moon at noon."""

import sys
from datetime import datetime, timedelta

import ephem

for line in sys.stdin:
    day, zone, latitude, longitude = line.split()
    midnight = datetime(2000, 1, 1) + timedelta(days=int(day), seconds=-int(zone))
    place = ephem.Observer()
    place.lat, place.lon = latitude, longitude
    hours = []
    for body in (ephem.Sun(), ephem.Moon()):
        for event in (place.next_rising, place.next_setting):
            place.date = midnight
            try:
                after = event(body).datetime() - midnight
            except ephem.CircumpolarError:
                after = timedelta(days=2)
            hours.append(after / timedelta(hours=1) if after < timedelta(days=1) else -1)
    place.date = midnight + timedelta(hours=12)
    print(*hours, ephem.Moon(place).phase / 100)
