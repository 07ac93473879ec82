<div w-class="plate"><span w-class="text">{{it.time.startsWith('00:') ? it.time.slice(3) : it.time}}</span></div>
