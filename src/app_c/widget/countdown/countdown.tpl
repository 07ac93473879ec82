<div w-class="plate"><span w-class="text">{{it.time}}</span></div>
